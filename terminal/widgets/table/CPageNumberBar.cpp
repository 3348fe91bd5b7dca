/*
 * Shows the pages of a list as numbered buttons and reports the page chosen through onPageChanged.
 * Clicks go through goLater to setCurrentPage, which renumbers the buttons, lays them out and then
 * tells the listener. setPageCount and clearPages change the number of pages and rebuild the
 * arrows and the jump box, which exist only when there are more than eight pages. The style is
 * read when buttons are made or coloured, so it should be set before the pages are.
 */
#include "widgets/table/CPageNumberBar.h"

#include "widgets/buttons/CHvButton.h"
#include "widgets/inputs/MarkedField.h"
#include "widgets/inputs/NumberText.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int maxNumberButtons = 7;                          // one more entry fits without arrows
static constexpr int navigationWidth = 247, controlHeight = 20, gap = 2;

// Colours are ARGB. There is no separate background for the "on" state: apply uses the normal one
// for it.
struct ButtonColours
{
    juce::uint32 background, backgroundOver, text, textOver, textOn, outline, outlineOver;
    float corner;
};

static void apply (CHvButton& button, const ButtonColours& look)
{
    const std::pair<int, juce::uint32> values[] {
        { colours::buttonBackground, look.background },     { colours::buttonBackgroundOver, look.backgroundOver },
        { colours::buttonBackgroundOn, look.background },   { colours::buttonText, look.text },
        { colours::buttonTextOver, look.textOver },         { colours::buttonTextOn, look.textOn },
        { colours::buttonOutline, look.outline },           { colours::buttonOutlineOver, look.outlineOver },
    };
    for (auto& [id, colour] : values)
        button.setColour (id, juce::Colour (colour));
    button.setCornerSize (look.corner);
}

// An outline of 0 is fully transparent, so the current page has none.
static constexpr ButtonColours currentLight { 0xff169dff, 0xff169dff, 0xffffffff, 0xffffffff, 0xffffffff, 0, 0, 0.0f };
static constexpr ButtonColours currentDark  { palette::blue, palette::blue, 0xffffffff, 0xffffffff, 0xffffffff, 0, 0, 2.0f };
static constexpr ButtonColours otherLight { 0xffffffff, 0xffffffff, 0xff999999, 0xff169dff,
                                           0xff169dff, 0xffdddddd, 0xff169dff, 0.0f };
static constexpr ButtonColours otherDark { 0xff333333, 0xff333333, 0xffffffff, palette::blue,
                                          0xffffffff, 0xff333333, 0xff333333, 2.0f };
static constexpr ButtonColours arrowDark { 0xff333333, 0xff333333, 0xffffffff, 0xffffffff,
                                          0xffffffff, 0xff333333, 0xff333333, 2.0f };

CPageNumberBar::CPageNumberBar()
    : prevText (juce::String::fromUTF8 ("上一页")), nextText (juce::String::fromUTF8 ("下一页"))
{
}

CPageNumberBar::~CPageNumberBar() = default;

// While there are no arrows the texts are only stored, for the next time they are built. New
// buttons have no bounds yet, hence the layout.
void CPageNumberBar::setNavTexts (const juce::String& previous, const juce::String& next)
{
    prevText = previous;
    nextText = next;
    rebuildNavigation();
    resized();
}

// The wanted page is capped at the last one: going from 20 pages to 12 while on page 20 lands on
// 12, and the listener is told. Growing from 20 to 25 while staying on page 3 redraws without
// telling it. If neither number changes, nothing happens.
void CPageNumberBar::setPageCount (int pages, int wantedPage)
{
    if (pages <= 0)
        return;
    const auto changed = pages != pageCount;
    const auto before = currentPage;
    pageCount = pages;
    wantedPage = juce::jmin (wantedPage, pages);
    if (changed)
        rebuildNavigation();
    if (changed && wantedPage == before)
        setCurrentPage (wantedPage, false, true);                   // the same page among other numbers
    else
        setCurrentPage (wantedPage, true, false);
}

// Does not notify. As the current page becomes 0, a following setPageCount with page 1 counts as a
// change and is reported.
void CPageNumberBar::clearPages()
{
    pageCount = currentPage = 0;
    numberButtons.clear();
    rebuildNavigation();
    resized();
}

std::vector<juce::String> CPageNumberBar::buttonTexts() const
{
    const juce::String more ("...");
    std::vector<juce::String> texts;
    const auto add = [&texts] (int from, int to)
    {
        for (int page = from; page <= to; ++page)
            texts.push_back (juce::String (page));
    };
    // The same limit as in rebuildNavigation, so arrows appear exactly when some pages have no
    // button.
    if (pageCount <= maxNumberButtons + 1)
    {
        add (1, pageCount);
        return texts;
    }
    // With 20 pages, page 4 gives 1 to 6, "...", 20; page 10 gives 1, "...", 8 to 12, "...", 20;
    // page 17 gives 1, "...", 15 to 20. Both flags cannot hold at once, since at least 9 pages get
    // this far.
    const auto nearStart = currentPage < maxNumberButtons - 2, nearEnd = currentPage > pageCount - maxNumberButtons + 3;
    if (! nearStart)
    {
        add (1, 1);
        texts.push_back (more);
    }
    const auto around = (maxNumberButtons - 2) / 2;
    if (nearStart)
        add (1, maxNumberButtons - 1);
    else if (nearEnd)
        add (pageCount - maxNumberButtons + 2, pageCount);
    else
        add (currentPage - around, currentPage + around);
    if (! nearEnd)
    {
        texts.push_back (more);
        add (pageCount, pageCount);
    }
    return texts;
}

// A page past the end is ignored, not capped, and a negative one becomes 0, which marks no button.
// force redraws even if the page is the same.
void CPageNumberBar::setCurrentPage (int page, bool notify, bool force)
{
    if (page > pageCount || (page == currentPage && ! force))
        return;
    currentPage = juce::jmax (0, page);
    showNumbers();
    resized();
    // Comes last and calls a copy, so the listener may set other pages or replace onPageChanged
    // while it runs.
    if (const auto tell = onPageChanged; tell != nullptr && notify)
        tell (currentPage);
}

juce::StringArray CPageNumberBar::getButtonTexts() const
{
    juce::StringArray texts;
    for (auto& button : numberButtons)
        texts.add (button->getButtonText());
    return texts;
}

// The list may name another number of pages at once, which replaces the button that was clicked: that waits until the click is over.
void CPageNumberBar::goLater (int page)
{
    juce::MessageManager::callAsync ([bar = juce::Component::SafePointer<CPageNumberBar> (this), page]
    {
        // The bar may be gone by the time the message arrives, or have fewer pages; setCurrentPage
        // then ignores a page that no longer exists.
        if (bar != nullptr)
            bar->setCurrentPage (page, true, false);
    });
}

// Whoever clicks on and on turns page after page: the buttons stay, and get other numbers.
void CPageNumberBar::showNumbers()
{
    const auto texts = buttonTexts();
    // Only ever shrinks here: growing with resize would add null pointers, so new buttons are made
    // one by one below.
    numberButtons.resize (juce::jmin (numberButtons.size(), texts.size()));
    while (numberButtons.size() < texts.size())
        numberButtons.push_back (createNumberButton());
    for (size_t i = 0; i < texts.size(); ++i)
    {
        // "..." reads as 0, so without the first test it would be marked as current while there is
        // no current page.
        const bool current = currentPage > 0 && texts[i].getIntValue() == currentPage;
        numberButtons[i]->setButtonText (texts[i]);
        apply (*numberButtons[i], style == dark ? (current ? currentDark : otherDark) : (current ? currentLight : otherLight));
    }
}

std::unique_ptr<CHvButton> CPageNumberBar::createNumberButton()
{
    auto button = std::make_unique<CHvButton> (juce::String(), CHvButton::horizontal);
    button->setFont (makeYaHeiFont (17.0f));
    button->setPadding (0);
    // The number is read from the button at the click, because showNumbers gives the same button
    // other numbers. The captured reference is to the button itself, which stays put when its
    // pointer is moved into the list.
    button->onClick = [this, &button = *button]
    {
        if (const int page = button.getButtonText().getIntValue(); page >= 1)       // none: "..."
            goLater (page);
    };
    addAndMakeVisible (*button);
    return button;
}

// Also makes the jump button. The style is fixed at this point: later changes reach these buttons
// only through rebuildNavigation, while the numbered ones are coloured anew by each showNumbers.
std::unique_ptr<CHvButton> CPageNumberBar::createNavButton (const juce::String& text)
{
    auto button = std::make_unique<CHvButton> (text, CHvButton::horizontal);
    apply (*button, style == dark ? arrowDark : otherLight);
    button->setFont (makeYaHeiFont (17.0f, style == dark ? juce::Font::bold : juce::Font::plain));
    button->setPadding (0);
    if (style == dark)
    {
        button->setColour (colours::buttonBackgroundDisabled, juce::Colour (0xff202020));
        button->setColour (colours::buttonTextDisabled, juce::Colour (0xff555555));
    }
    addAndMakeVisible (*button);
    return button;
}

std::unique_ptr<juce::Label> CPageNumberBar::createLabel (const juce::String& text)
{
    auto label = std::make_unique<juce::Label> (juce::String(), text);
    label->setJustificationType (juce::Justification::centred);
    label->setBorderSize (juce::BorderSize<int> (0));
    label->setColour (juce::Label::textColourId, juce::Colour (0xff999999));
    label->setFont (makeYaHeiFont (17.0f));
    addAndMakeVisible (*label);
    return label;
}

std::unique_ptr<juce::TextEditor> CPageNumberBar::createJumpEditor()
{
    auto editor = std::make_unique<MarkedField>();
    editor->setFont (makeYaHeiFont (17.0f));
    editor->setColour (juce::TextEditor::outlineColourId, juce::Colour (0xffdddddd));
    editor->setColour (juce::TextEditor::focusedOutlineColourId, juce::Colour (0xffdddddd));
    editor->setColour (juce::TextEditor::textColourId, juce::Colour (0xff999999));
    editor->setColour (juce::CaretComponent::caretColourId, juce::Colour (0xff999999));
    editor->setIndents (4, 0);
    editor->setJustification (juce::Justification::centredLeft);
    takeNumbers (*editor, 4);
    addAndMakeVisible (*editor);
    return editor;
}

// The arrows, labels, editor and jump button exist all together or not at all. layOut relies on
// that: it tests only the arrows before using the rest. Rebuilding discards what was typed in the
// editor, and leaves the new parts without bounds until resized runs.
void CPageNumberBar::rebuildNavigation()
{
    if (pageCount <= maxNumberButtons + 1)
    {
        prevButton.reset();
        nextButton.reset();
        jumpButton.reset();
        jumpEditor.reset();
        pageLabelBefore.reset();
        pageLabelAfter.reset();
        return;
    }
    prevButton = createNavButton (prevText);
    prevButton->onClick = [this]
    {
        if (currentPage > 1)
            goLater (currentPage - 1);
    };
    nextButton = createNavButton (nextText);
    nextButton->onClick = [this]
    {
        if (currentPage < pageCount)
            goLater (currentPage + 1);
    };
    pageLabelBefore = createLabel (juce::String::fromUTF8 ("第"));
    jumpEditor = createJumpEditor();
    pageLabelAfter = createLabel (juce::String::fromUTF8 ("页"));
    jumpButton = createNavButton (juce::String::fromUTF8 ("跳转"));
    jumpButton->onClick = [this]
    {
        // Empty or non-numeric text reads as 0 and does nothing, as does a number past the last
        // page.
        if (const auto page = jumpEditor->getText().getIntValue(); page >= 1 && page <= pageCount)
            goLater (page);
    };
}

// Centres the row and puts the reserved space at its left. With 5 light buttons in a width of 600
// and nothing reserved, the total is 5 * 34 = 170, so the first button starts at 215. In the light
// style numbers of four digits get wider buttons.
int CPageNumberBar::layOut (int reservedWidth, int gapBeforeJump)
{
    const auto numberWidth = style == dark || pageCount < 1000 ? 32 : 40;
    const auto arrowWidth = style == dark ? 32 : 50;
    const auto y = (getHeight() - controlHeight) / 2;
    const auto total = reservedWidth + (int) numberButtons.size() * (numberWidth + gap)
                       + (prevButton != nullptr ? navigationWidth : 0);
    // Rounds down below zero as well, when the bar is narrower than its contents.
    const auto left = (int) std::floor ((getWidth() - total) / 2.0);

    auto x = left + reservedWidth;
    if (prevButton != nullptr)
    {
        prevButton->setBounds (x, y, arrowWidth, controlHeight);
        x += arrowWidth + 2 * gap;
    }
    for (auto& button : numberButtons)
    {
        button->setBounds (x, y, numberWidth, controlHeight);
        x += numberWidth + gap;
    }
    if (nextButton == nullptr)
        return left;

    nextButton->setBounds (x + gap, y, arrowWidth, controlHeight);
    x = nextButton->getRight();
    struct Part
    {
        juce::Component& component;
        int before, width;
    };
    // Each part is placed by its distance from the right edge of the one before it, starting at
    // the next arrow.
    const Part jump[] { { *pageLabelBefore, gapBeforeJump, 14 }, { *jumpEditor, 4, 35 },
                        { *pageLabelAfter, 4, 14 },              { *jumpButton, 16, 35 } };
    for (auto& part : jump)
    {
        part.component.setBounds (x + part.before, y, part.width, controlHeight);
        x = part.component.getRight();
    }
    return left;
}

void CPageNumberBar::resized()
{
    layOut (0, 26);
}
