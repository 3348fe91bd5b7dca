#include "widgets/looks/LookAndFeelBase.h"

#include "sys/Files.h"
#include "sys/gui/Fonts.h"
#include "widgets/MarketFacts.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/LookAndFeelBase_DocumentWindowButton.h"
#include "widgets/table/CTableHeaderComponentEx.h"

LookAndFeelBase::LookAndFeelBase()
    : imageFolder (sys::programFile ("res").string())
{
    colours::apply (*this, colours::Theme::base);
    setDefaultSansSerifTypefaceName (juce::String (L"微软雅黑"));
}

juce::Typeface::Ptr LookAndFeelBase::getTypefaceForFont (const juce::Font& font)
{
    return sys::gui::typefaceFor (font);
}

//======================================================================================================================
void LookAndFeelBase::drawScrollbarButton (juce::Graphics& g, juce::ScrollBar& bar, int width, int height, int direction,
                                           bool, bool over, bool down)
{
    static constexpr float corners[4][6] = { { 0.5f, 0.3f, 0.2f, 0.7f, 0.8f, 0.7f },    // up
                                             { 0.7f, 0.5f, 0.3f, 0.2f, 0.3f, 0.8f },    // right
                                             { 0.5f, 0.7f, 0.2f, 0.3f, 0.8f, 0.3f },    // down
                                             { 0.3f, 0.5f, 0.7f, 0.2f, 0.7f, 0.8f } };  // left
    if (! juce::isPositiveAndBelow (direction, 4))
        return;
    const int size = juce::jmin (width, height);
    const juce::Rectangle<int> square ((width - size) / 2, (height - size) / 2, size, size);
    const auto& c = corners[direction];
    juce::Path triangle;
    triangle.addTriangle (c[0], c[1], c[2], c[3], c[4], c[5]);

    const auto colour = bar.findColour (juce::ScrollBar::thumbColourId);
    g.setColour (over || down ? colour.withAlpha (0.75f) : colour);
    g.fillPath (triangle, juce::AffineTransform::scale (float (size)).translated (square.getPosition()));
    g.drawRect (square);
}

void LookAndFeelBase::drawScrollbar (juce::Graphics& g, juce::ScrollBar& bar, int x, int y, int width, int height,
                                     bool vertical, int thumbStart, int thumbSize, bool over, bool down)
{
    g.setColour (bar.findColour (juce::ScrollBar::backgroundColourId));
    g.fillRect (x, y, width, height);
    if (thumbSize <= 0)
        return;
    g.setColour (bar.findColour (juce::ScrollBar::thumbColourId).withAlpha (over || down ? 0.75f : 1.0f));
    if (vertical)
        g.fillRect (x + 1, thumbStart, width - 2, thumbSize);
    else
        g.fillRect (thumbStart, y + 1, thumbSize, height - 2);
}

//======================================================================================================================
void LookAndFeelBase::drawButtonBackground (juce::Graphics& g, juce::Button&, const juce::Colour& background, bool, bool)
{
    g.fillAll (background);
}

void LookAndFeelBase::drawCheckBox (juce::Graphics& g, juce::Component& component, float x, float y, float w, float h,
                                    bool ticked, bool enabled, bool, bool)
{
    const auto toPlace = juce::AffineTransform::scale (w / 9.0f, h / 9.0f).translated (x, y);
    juce::Path box;
    box.addRoundedRectangle (0.0f, 2.0f, 6.0f, 6.0f, 1.0f);
    if (! ticked)
    {
        g.setColour (juce::Colours::black);
        g.strokePath (box, juce::PathStrokeType (1.0f), toPlace);
        return;
    }
    juce::Path tick;
    tick.startNewSubPath (1.0f, 5.0f);
    tick.lineTo (2.5f, 6.5f);
    tick.lineTo (5.0f, 3.5f);
    g.setColour (findColour (colours::tickBox));
    g.fillPath (box, toPlace);
    g.setColour (enabled ? component.findColour (colours::tickMark) : juce::Colour (0xff555555));
    g.strokePath (tick, juce::PathStrokeType (1.5f), toPlace);
}

void LookAndFeelBase::drawToggleButton (juce::Graphics& g, juce::ToggleButton& button, bool over, bool down)
{
    const int height = button.getHeight(), box = juce::jmin (20, height - 4);
    drawCheckBox (g, button, 4.0f, float ((height - box) / 2), float (box), float (box),
                  button.getToggleState(), button.isEnabled(), over, down);

    const int textX = box + 5, textW = button.getWidth() - textX - 2;
    if (textW < 1)
        return;
    g.setColour (button.findColour (juce::ToggleButton::textColourId));
    g.setFont (makeYaHeiFont (17.0f));
    if (! button.isEnabled())
        g.setOpacity (0.5f);
    g.drawFittedText (button.getButtonText(), textX, 0, textW, height, juce::Justification::centredLeft, 10);
}

void LookAndFeelBase::drawDrawableButton (juce::Graphics& g, juce::DrawableButton& button, bool, bool)
{
    const bool on = button.getToggleState();
    g.fillAll (button.findColour (on ? juce::DrawableButton::backgroundOnColourId : juce::DrawableButton::backgroundColourId));
    if (button.getStyle() != juce::DrawableButton::ImageAboveTextLabel)
        return;
    const int label = juce::jmin (14, juce::roundToInt (0.3f * float (button.getHeight())));
    if (label < 1)
        return;
    g.setFont (juce::Font (float (label), juce::Font::bold));
    g.setColour (button.findColour (on ? juce::DrawableButton::textColourOnId : juce::DrawableButton::textColourId)
                     .withMultipliedAlpha (button.isEnabled() ? 1.0f : 0.4f));
    g.drawFittedText (button.getButtonText(), 2, button.getHeight() - label - 1, button.getWidth() - 4, label,
                      juce::Justification::centred, 1);
}

// The framework hides the hint of an empty field that has the keys, just when somebody wants to know what to type.
void LookAndFeelBase::drawHintWhileTyping (juce::Graphics& g, const juce::TextEditor& editor)
{
    if (! editor.hasKeyboardFocus (false) || ! editor.isEmpty())
        return;
    const int x = editor.getLeftIndent(), y = editor.getTopIndent();
    g.setColour (editor.findColour (juce::TextEditor::textColourId).withMultipliedAlpha (0.5f));
    g.setFont (editor.getFont());
    g.drawText (editor.getTextToShowWhenEmpty(), x, y, editor.getWidth() - editor.getBorder().getLeftAndRight() - x, editor.getHeight() - y,
                editor.getJustificationType(), true);
}

void LookAndFeelBase::drawTextEditorOutline (juce::Graphics& g, int width, int height, juce::TextEditor& editor)
{
    drawHintWhileTyping (g, editor);
    if (! editor.isEnabled())
        return;
    const bool typing = editor.hasKeyboardFocus (true) && ! editor.isReadOnly();
    g.setColour (editor.findColour (typing ? juce::TextEditor::focusedOutlineColourId : juce::TextEditor::outlineColourId));
    g.drawRect (0, 0, width, height);
}

//======================================================================================================================
void LookAndFeelBase::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (findColour (colours::menu));
    g.setColour (findColour (colours::menuBorder));
    g.drawRect (0, 0, width, height);
}

juce::Font LookAndFeelBase::getPopupMenuFont()
{
    return makeYaHeiFont (17.0f);
}

// Return opens the choices behind a row, as the right arrow does: by itself it only takes rows that are a choice.
void LookAndFeelBase::preparePopupMenuWindow (juce::Component& menu)
{
    struct Keys final : juce::KeyListener
    {
        static bool leadsToChoices (juce::Component* row)
        {
            const auto* handler = row->getAccessibilityHandler();               // nothing else knows which row is marked
            return handler != nullptr && handler->hasFocus (false) && handler->getCurrentState().isExpandable();
        }

        bool keyPressed (const juce::KeyPress& key, juce::Component* pressed) override
        {
            const auto& rows = pressed->getChildren();
            return key.isKeyCode (juce::KeyPress::returnKey) && std::any_of (rows.begin(), rows.end(), &leadsToChoices)
                && pressed->keyPressed (juce::KeyPress (juce::KeyPress::rightKey));
        }
    };
    static Keys keys;
    menu.addKeyListener (&keys);
}

void LookAndFeelBase::drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool separator, bool active,
                                         bool highlighted, bool ticked, bool hasSubMenu, const juce::String& text,
                                         const juce::String& shortcut, const juce::Drawable* icon, const juce::Colour* ownColour)
{
    if (separator)
    {
        auto r = area.reduced (5, 0);
        r.removeFromTop (r.getHeight() / 2 - 1);
        g.setColour (juce::Colour (0x33000000));
        g.fillRect (r.removeFromTop (1));
        g.setColour (juce::Colour (0x66ffffff));
        g.fillRect (r.removeFromTop (1));
        return;
    }

    auto r = area.reduced (1);
    auto colour = ownColour != nullptr ? *ownColour : findColour (colours::menuText);
    if (highlighted)
    {
        g.setColour (findColour (colours::menuHighlight));
        g.fillRect (r);
        colour = findColour (colours::menuHighlightText);
    }
    g.setColour (active ? colour : findColour (colours::menuInactiveText));

    auto font = getPopupMenuFont();
    font.setHeight (juce::jmin (font.getHeight(), float (area.getHeight()) / 1.3f));
    g.setFont (font);

    const auto iconArea = r.removeFromLeft (r.getHeight()).reduced (4, r.getHeight() / 4).toFloat();
    if (icon != nullptr)
    {
        icon->drawWithin (g, iconArea, juce::RectanglePlacement::centred | juce::RectanglePlacement::onlyReduceInSize, 1.0f);
    }
    else if (ticked)
    {
        const auto tick = getTickShape (1.0f);
        g.fillPath (tick, tick.getTransformToScaleToFit (iconArea, true));
    }
    if (hasSubMenu)
    {
        const float size = 0.6f * getPopupMenuFont().getAscent();
        const float x = float (r.removeFromRight (int (size)).getX()), y = float (r.getCentreY());
        juce::Path arrow;
        arrow.addTriangle (x, y - size * 0.5f, x, y + size * 0.5f, x + size * 0.6f, y);
        g.fillPath (arrow);
    }
    r.removeFromRight (3);
    g.drawFittedText (text, r, juce::Justification::centredLeft, 1);
    if (shortcut.isNotEmpty())
    {
        r.removeFromRight (5);
        g.drawText (shortcut, r, juce::Justification::centredRight, true);
    }
}

//======================================================================================================================
void LookAndFeelBase::drawComboBox (juce::Graphics& g, int width, int height, bool, int buttonX, int buttonY,
                                    int buttonW, int buttonH, juce::ComboBox& box)
{
    g.fillAll (box.findColour (juce::ComboBox::backgroundColourId));
    const bool focused = box.isEnabled() && box.hasKeyboardFocus (false);
    g.setColour (box.findColour (focused ? juce::ComboBox::buttonColourId : juce::ComboBox::outlineColourId));
    g.drawRect (0, 0, width, height, focused ? 2 : 1);

    const float x = float (buttonX), y = float (buttonY), w = float (buttonW), h = float (buttonH);
    juce::Path arrow;
    arrow.addTriangle (x + 0.5f * w, y + 0.75f * h, x + 0.7f * w, y + 0.55f * h, x + 0.3f * w, y + 0.55f * h);
    g.setColour (box.findColour (juce::ComboBox::arrowColourId).withMultipliedAlpha (box.isEnabled() ? 1.0f : 0.3f));
    g.fillPath (arrow);
}

juce::Font LookAndFeelBase::getComboBoxFont (juce::ComboBox& box)
{
    return juce::Font (0.7f * float (box.getHeight()));
}

//======================================================================================================================
void LookAndFeelBase::drawResizableWindowBorder (juce::Graphics& g, int, int, const juce::BorderSize<int>& border, juce::ResizableWindow& window)
{
    // Web dialogs are 700 wide and white all over.
    g.setColour (window.getWidth() == 700 ? juce::Colours::white : findColour (colours::windowBorder));
    g.drawRect (window.getLocalBounds(), border.getLeft());
}

void LookAndFeelBase::drawDocumentWindowTitleBar (juce::DocumentWindow& window, juce::Graphics& g, int w, int h,
                                                  int titleX, int titleW, const juce::Image*, bool textOnLeft)
{
    if (w * h == 0)
        return;
    g.fillAll (findColour (colours::titleBar));
    const auto font = makeYaHeiFont (20.0f);
    const int textW = juce::jmin (titleW, textWidth (font, window.getName()));
    int x = textOnLeft ? titleX : juce::jmax (titleX, (w - textW) / 2);
    if (x + textW > titleX + titleW)
        x = titleX + titleW - textW;
    g.setFont (font);
    g.setColour (findColour (colours::titleBarText));
    g.drawText (window.getName(), x + 2, 0, textW, h, juce::Justification::centredLeft, true);
}

juce::Button* LookAndFeelBase::createDocumentWindowButton (int type)
{
    return new LookAndFeelBase_DocumentWindowButton ({}, imageFolder, type);
}

void LookAndFeelBase::positionDocumentWindowButtons (juce::DocumentWindow&, int barX, int barY, int barW, int barH,
                                                     juce::Button* minimise, juce::Button* maximise, juce::Button* close, bool onLeft)
{
    int x = onLeft ? barX : barX + barW - barH;
    if (onLeft)
        std::swap (minimise, maximise);
    for (auto* button : { close, maximise, minimise })
    {
        if (button == nullptr)
            continue;
        button->setBounds (x, barY, barH, barH);
        x += onLeft ? barH : -barH;
    }
}

//======================================================================================================================
juce::Rectangle<int> LookAndFeelBase::getTooltipBounds (const juce::String& text, juce::Point<int> at, juce::Rectangle<int> parent)
{
    juce::AttributedString string;
    string.setJustification (juce::Justification::centred);
    string.append (text, makeYaHeiFont (13.0f, juce::Font::bold));
    juce::TextLayout layout;
    layout.createLayoutWithBalancedLineLengths (string, 400.0f);

    const int w = int (layout.getWidth() + 14.0f), h = int (layout.getHeight() + 6.0f);
    const int y = at.y > parent.getCentreY() ? at.y - (h + 6) : at.y + 6;
    return juce::Rectangle<int> (at.x, y, w, h).constrainedWithin (parent);
}

int LookAndFeelBase::getTabButtonBestWidth (juce::TabBarButton& button, int depth)
{
    int width = textWidth (juce::Font (0.8f * float (depth)), button.getButtonText().trim()) + 2 * getTabButtonOverlap (depth);
    if (auto* extra = button.getExtraComponent())
        width += button.getTabbedButtonBar().isVertical() ? extra->getHeight() : extra->getWidth();
    return juce::jlimit (2 * depth, 8 * depth, width);
}

void LookAndFeelBase::drawProgressBar (juce::Graphics& g, juce::ProgressBar& bar, int width, int height, double progress, const juce::String& text)
{
    constexpr float corner = 10.0f;
    g.fillAll (juce::Colours::white);
    g.setColour (bar.findColour (juce::ProgressBar::backgroundColourId));
    g.fillRoundedRectangle (0.0f, 0.0f, float (width), float (height), corner);
    g.setColour (bar.findColour (juce::ProgressBar::foregroundColourId));
    g.fillRoundedRectangle (0.0f, 0.0f, float (juce::roundToInt (width * juce::jlimit (0.0, 1.0, progress))), float (height), corner);
    if (text.isNotEmpty())
    {
        g.setColour (findColour (colours::progressText));
        g.setFont (makeYaHeiFont (18.0f));
        g.drawText (text, 0, 0, width, height, juce::Justification::centred, false);
    }
}

//======================================================================================================================
void LookAndFeelBase::drawTableHeaderBackground (juce::Graphics& g, juce::TableHeaderComponent& header)
{
    auto r = header.getLocalBounds();
    g.setColour (findColour (colours::tableLine));
    g.fillRect (r.removeFromBottom (1));
    g.setColour (findColour (colours::tableHeader));
    g.fillRect (r);
}

void LookAndFeelBase::drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent& header, const juce::String& name, int columnId,
                                             int width, int height, bool over, bool down, int flags)
{
    using Flags = juce::TableHeaderComponent::ColumnPropertyFlags;
    const bool sorted = (flags & (Flags::sortedForwards | Flags::sortedBackwards)) != 0;
    g.setColour (findColour (colours::tableLine));
    g.fillRect (width - 1, 0, 1, height);

    // A name may carry the key of its toggle behind the caption: "全选_CheckBoxComponent".
    auto text = name.upToFirstOccurrenceOf ("_", false, false);
    juce::Component* toggle = nullptr;
    juce::Component* marker = nullptr;
    juce::ImageButton* button = nullptr;
    const auto known = marketFacts.headerColumns (name);
    if (const auto* own = dynamic_cast<CTableHeaderComponentEx*> (&header))
    {
        toggle = own->findToggleItem (name);
        if (toggle == nullptr)
            toggle = own->findToggleItem (name.fromFirstOccurrenceOf ("_", false, false));
        marker = own->findMarkerItem (name);
        button = own->findImageItem (name);
    }
    if (toggle != nullptr || (! known.empty() && known[0].key == "HotWheel"))
        text.clear();

    struct Part { juce::Component* item; int size, dy; };
    const auto buttonImage = button != nullptr ? button->getNormalImage() : juce::Image();
    const Part parts[] = { { button, buttonImage.isValid() ? buttonImage.getWidth() : 13, 2 }, { marker, 13, 0 }, { toggle, 18, 0 } };

    constexpr int gap = 5, margin = 8, arrowWidth = 9;
    const auto font = makeYaHeiFont (18.0f);
    const int textW = text.isEmpty() ? 0 : textWidth (font, text);
    int total = textW + (sorted ? arrowWidth : 0);
    for (const auto& part : parts)
        if (part.item != nullptr)
            total += part.size + (total > 0 ? gap : 0);

    const juce::Justification justification (known.empty() ? int (juce::Justification::centred) : known[0].justification);
    int x = margin;
    if (justification.testFlags (juce::Justification::horizontallyCentred))
        x = juce::jmax (0, (width - total) / 2);
    else if (justification.testFlags (juce::Justification::right))
        x = width - total - margin;

    // A box for all stands above those of its column, which are centred or at the right.
    if (toggle != nullptr && marker == nullptr && button == nullptr)
    {
        constexpr int boxCentre = 8;
        const bool atRight = name.endsWith ("CheckBoxComponent") || (! known.empty() && known[0].key == "CheckBoxComponent");
        x = (atRight ? width - 8 : width / 2) - boxCentre;
    }

    const int start = x;
    g.setColour (findColour (over || down || sorted ? colours::tableHighlight : colours::tableHeaderText));
    g.setFont (font);
    g.drawText (text, x, 0, juce::jmin (textW, width - x), height, juce::Justification::centredLeft, true);
    x += textW;
    if (sorted)
    {
        const float arrowX = float (x + 6), top = float ((height - 12) / 2), bottom = top + 12.0f;
        const bool forwards = (flags & Flags::sortedForwards) != 0;
        juce::Path arrow;
        arrow.addArrow ({ arrowX, forwards ? top : bottom, arrowX, forwards ? bottom : top }, 1.0f, 8.0f, 5.0f);
        g.fillPath (arrow);
        x += arrowWidth;
    }
    const int left = header.getColumnPosition (header.getIndexOfColumnId (columnId, true)).getX();
    for (const auto& part : parts)
    {
        if (part.item == nullptr)
            continue;
        x += x > start ? gap : 0;
        part.item->setBounds (left + x, (height - part.size) / 2 + part.dy, part.size, part.size);
        x += part.size;
    }
}
