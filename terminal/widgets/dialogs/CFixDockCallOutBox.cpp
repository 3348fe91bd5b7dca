/*
 * Shows a modal bubble next to a target and closes it when the user turns elsewhere.
 * launchAsynchronously creates an owner that holds content and box together, and the modal manager
 * keeps that owner until the modal state ends. updatePosition chooses place and tip from the dock;
 * setBounds then leads through resized or moved to refreshPath, which builds the outline that
 * paint draws. Closing runs through exitModalState, either at once or by a posted command.
 */
#include "widgets/dialogs/CFixDockCallOutBox.h"

#include "sys/gui/Display.h"

// Owner of an open box and its content; the modal manager deletes it when the modal state ends.
class CallOutBoxCallback final : public juce::ModalComponentManager::Callback,
                                 private juce::Timer
{
public:
    template <typename... Arguments>
    explicit CallOutBoxCallback (juce::Component* shown, Arguments... arguments)
        : content (shown), box (*shown, arguments...)
    {
        box.setVisible (true);
        // Hands this object to the modal manager, so it must be on the heap and nobody else may
        // delete it.
        box.enterModalState (true, this);
        startTimer (200);
    }

    void modalStateFinished (int) override      {}

    // Declared before the box and so destroyed after it, because the box holds a reference to the
    // content.
    std::unique_ptr<juce::Component> content;
    CFixDockCallOutBox box;

private:
    void timerCallback() override
    {
        if (! juce::Process::isForegroundProcess())
            box.dismiss();
    }
};

CFixDockCallOutBox* CFixDockCallOutBox::launchAsynchronously (juce::Component* content, juce::Rectangle<int> target, int dock,
                                                              juce::Colour fill, juce::Colour outline, juce::Component* parent, float arrowSize)
{
    // The pointer is only lent: it dangles once the ended modal state has been cleaned up, so a
    // caller that keeps it needs a SafePointer.
    return &(new CallOutBoxCallback (content, target, dock, fill, outline, parent, arrowSize))->box;
}

CFixDockCallOutBox::CFixDockCallOutBox (juce::Component& shown, juce::Rectangle<int> target, int where, juce::Colour fill,
                                        juce::Colour line, juce::Component* parent, float arrow)
    : content (shown), arrowSize (arrow), dock (where), fillColour (fill), outlineColour (line)
{
    addAndMakeVisible (content);
    if (parent != nullptr)
    {
        parent->addChildComponent (this);
        updatePosition (target, parent->getLocalBounds());
        setVisible (true);
    }
    else
    {
        setAlwaysOnTop (sys::gui::anyWindowOnTop());
        const auto* display = juce::Desktop::getInstance().getDisplays().getDisplayForPoint (target.getCentre());
        updatePosition (target, display != nullptr ? display->userArea : sys::gui::displayArea());
        addToDesktop (juce::ComponentPeer::windowIsTemporary);
        startTimer (100);
    }
    created = juce::Time::getCurrentTime();
}

// Runs once, 100 ms after a box without a parent went on the desktop, and gives it the keyboard
// focus.
void CFixDockCallOutBox::timerCallback()
{
    toFront (true);
    stopTimer();
}

void CFixDockCallOutBox::setBubbleShape (float newGap, float newCorner, juce::Point<float> newOffset)
{
    gap = newGap;
    cornerSize = newCorner;
    tipOffset = newOffset;
    refreshPath();
}

//======================================================================================================================
void CFixDockCallOutBox::updatePosition (juce::Rectangle<int> target, juce::Rectangle<int> available)
{
    targetArea = target;
    availableArea = available;
    const int border = getBorderSize(), w = content.getWidth() + 2 * border, h = content.getHeight() + 2 * border;
    const int left = target.getX(), right = target.getRight(), top = target.getY(), bottom = target.getBottom();
    const int middle = top + target.getHeight() / 2, arrow = int (arrowSize);

    // In the order of Dock. With middle 30 and h 60, rightTop starts at 30 - 12 = 18 and
    // rightBottom at 30 + 12 - 60 = -18, so a fifth of the height lies above or below the tip.
    const struct { int x, y, tipX, tipY; } places[] = {
        { right,                        middle - h / 5,     right,                          middle },
        { right,                        middle + h / 5 - h, right,                          middle },
        { left - w,                     middle - h / 5,     left - 1,                       middle },
        { left - w,                     middle + h / 5 - h, left - 1,                       middle },
        { left - arrow,                 bottom,             left + w / 8,                   bottom },
        { right + arrow - w,            bottom,             right - w / 8,                  bottom },
        { left - arrow - w / 11,        top - h,            left + w / 8 - w / 11,          top - 1 },
        { right + arrow - w + w / 11,   top - h,            right - w / 8 + w / 11,         top - 1 } };
    const auto place = juce::isPositiveAndBelow (dock, int (std::size (places))) ? places[dock] : places[belowLeft];
    // Set before setBounds, whose resized and moved calls build the outline from it.
    targetPoint = juce::Point<int> (place.tipX, place.tipY).toFloat();
    setBounds (place.x, place.y, w, h);
}

void CFixDockCallOutBox::refreshPath()
{
    repaint();
    shadow = {};
    outline.clear();
    // The tip is kept in the coordinates of the parent or screen, the path in the box's own: a tip
    // at (62, 40) with the box at (50, 40) becomes (12, 0) before the offset.
    outline.addBubble (content.getBounds().toFloat().expanded (gap), getLocalBounds().toFloat(),
                       targetPoint - getPosition().toFloat() + tipOffset, cornerSize, arrowSize * 0.7f);
}

void CFixDockCallOutBox::resized()
{
    content.setTopLeftPosition (getBorderSize(), getBorderSize());
    refreshPath();
}

void CFixDockCallOutBox::moved()
{
    refreshPath();
}

void CFixDockCallOutBox::childBoundsChanged (juce::Component*)
{
    // Content that resizes itself gets a box of the new size. Placing it in resized can lead here
    // too, but the bounds then come out the same and the chain ends.
    updatePosition (targetArea, availableArea);
}

void CFixDockCallOutBox::paint (juce::Graphics& g)
{
    drawBackground (g, outline, shadow);
}

void CFixDockCallOutBox::drawBackground (juce::Graphics& g, const juce::Path& path, juce::Image& cachedShadow)
{
    if (cachedShadow.isNull())
    {
        cachedShadow = { juce::Image::ARGB, getWidth(), getHeight(), true };
        juce::Graphics shadowGraphics (cachedShadow);
        juce::DropShadow (juce::Colour (0xb3000000), 8, { 0, 2 }).drawForPath (shadowGraphics, path);
    }
    g.setColour (juce::Colours::black);
    g.drawImageAt (cachedShadow, 0, 0);
    g.setColour (fillColour);
    g.fillPath (path);
    g.setColour (outlineColour);
    g.strokePath (path, juce::PathStrokeType (2.0f));
}

bool CFixDockCallOutBox::hitTest (int x, int y)
{
    return outline.contains (float (x), float (y));
}

//======================================================================================================================
static constexpr int dismissCommand = 0x4f83a04b;

void CFixDockCallOutBox::dismiss()
{
    // Posted, so that the content can ask for this in its own handler without being deleted during
    // the call.
    postCommandMessage (dismissCommand);
}

void CFixDockCallOutBox::handleCommandMessage (int command)
{
    Component::handleCommandMessage (command);
    if (command != dismissCommand)
        return;
    const SafePointer<Component> alive (this);
    exitModalState (0);
    if (alive != nullptr)
        setVisible (false);
}

void CFixDockCallOutBox::inputAttemptWhenModal()
{
    const auto mouse = getMouseXYRelative() + getPosition();
    if (! targetArea.contains (mouse))
    {
        // Ended at once, the modal state no longer holds this click back, and it goes on to the
        // component under it. The dismiss below only posts, so there the box is still modal and
        // the click stops.
        exitModalState (0);
        setVisible (false);
    }
    // The click that opened the box may arrive here too. Later ones close it, without reaching the target again.
    else if ((juce::Time::getCurrentTime() - created).inMilliseconds() > 200)
    {
        dismiss();
    }
}

bool CFixDockCallOutBox::keyPressed (const juce::KeyPress& key)
{
    if (! key.isKeyCode (juce::KeyPress::escapeKey))
        return content.keyPressed (key);                        // it need not have the focus
    // Escape follows the rule for clicks, so the mouse position and the 200 ms count here as well.
    inputAttemptWhenModal();
    return true;
}
