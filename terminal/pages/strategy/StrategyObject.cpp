/*
 * Paints an instrument's title and, below it, up to three tags for state, copying and validity.
 * setCellData unpacks four texts from the cell's data into members, looking up the title when the
 * code changes, and paint works from those members alone. A double click is passed on with the
 * cell's row and column.
 */
#include "pages/strategy/StrategyObject.h"

#include "data/quotes/GoodsInfo.h"
#include "pages/strategy/CellItems.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

struct Tag { const wchar_t* text; juce::uint32 colour, background; };
static constexpr juce::uint32 greyText = 0xffabaeb0, greyBackground = 0xff292929;
// The index is the state number from the data, so the order matters, and invalidState must point
// to the last entry.
static constexpr Tag states[] { { L"监控中", 0xfff04848, 0x4cf04848 },
                               { L"已暂停", greyText, greyBackground },
                               { L"已失效", greyText, greyBackground } };
static constexpr int invalidState = 2;

void StrategyObject::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    BaseCellComponent::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    if (const auto texts = itemTexts (cellData, 4); ! texts.isEmpty())
    {
        // A fresh cell has an empty code, so empty data does not lead to a lookup and the title
        // stays empty.
        if (code != texts[0])
        {
            code = texts[0];
            const auto& info = goodsInfoOf (code.toStdString());
            title = juce::String::fromUTF8 ((info.name + info.shortCode).c_str());
        }
        state = texts[1].getIntValue();
        copied = texts[2].getIntValue() != 0;
        validity = texts[3];
    }
    repaint();
}

void StrategyObject::mouseDoubleClick (const juce::MouseEvent&)
{
    if (onCellDoubleClicked != nullptr)
        onCellDoubleClicked (row, column);
}

static void drawTag (juce::Graphics& g, juce::Rectangle<int> box, const juce::String& text, juce::uint32 background,
                     juce::uint32 colour)
{
    g.setColour (juce::Colour (background));
    g.fillRect (box);
    g.setColour (juce::Colour (colour));
    g.drawText (text, box, juce::Justification::centred, true);
}

void StrategyObject::paint (juce::Graphics& g)
{
    static constexpr int tagWidth = 64, gap = 4;
    auto area = getLocalBounds().reduced (10);
    const auto top = area.removeFromTop (20);
    g.setColour (juce::Colour (palette::blue));
    g.setFont (makeYaHeiFont (19.0f));
    g.drawText (title, top, juce::Justification::topLeft, true);

    // What is left below the title is the height of the tags: a cell 70 high has 50 inside its
    // margins and keeps 26 for them.
    area.removeFromTop (gap);
    const auto font = makeYaHeiFont (15.0f);
    g.setFont (font);
    // Before any data the state is -1; that and unknown numbers give a grey tag without text
    // instead of reading outside the table.
    const auto known =
        juce::isPositiveAndBelow (state, (int) std::size (states)) ? states[state] : Tag { L"", greyText, greyBackground };
    drawTag (g, area.removeFromLeft (tagWidth), known.text, known.background, known.colour);
    area.removeFromLeft (gap);
    // For an invalid strategy neither copying nor validity is shown.
    if (state == invalidState)
        return;

    drawTag (g, area.removeFromLeft (tagWidth), copied ? L"已复制" : L"待复制", greyBackground, greyText);
    area.removeFromLeft (gap);
    // Only this exact text turns the tag orange.
    const auto endsToday = validity == juce::String (L"今日失效");
    // As wide as its text plus 8, which centring splits into 4 on each side.
    drawTag (g, area.removeFromLeft (textWidth (font, validity) + 8), validity, endsToday ? 0x4c9e6b45 : greyBackground,
             endsToday ? 0xffe69254 : greyText);
}
