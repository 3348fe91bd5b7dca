#include "pages/builder/catalogue/SignelCom.h"

#include "pages/builder/BuilderStyle.h"
#include "widgets/looks/CImageMgr.h"

static const auto buttonFont = [] { return makeYaHeiFont (18.0f); };

SignelCom::SignelCom (const Entry& shown, bool withFrame)
    : CornerButton (std::holds_alternative<st_sellRule> (shown) ? pictures::chahao : pictures::duihao), entry (shown),
      title (std::visit ([] (auto& e) { return e.title; }, shown)), framed (withFrame)
{
    setTitle (title);
}

void SignelCom::setChosenItem (const st_sellRule& item)
{
    chosenTitle = item.title;
    repaint();
}

int SignelCom::getWidthNeeded() const
{
    return juce::jmax (textWidth (buttonFont(), title), textWidth (buttonFont(), chosenTitle)) + 20;
}

bool SignelCom::pressCorner()
{
    const auto* signal = std::get_if<st_sellRule> (&entry);
    if (signal == nullptr)
        return false;
    if (const auto remove = onCornerClicked)
        remove (*signal);
    return true;
}

void SignelCom::paintButton (juce::Graphics& g, bool over, bool down)
{
    const bool lit = getToggleState() || over || down;
    if (framed)
    {
        g.fillAll (lit ? builder::accent.withAlpha (0.3f) : builder::page);
        g.setColour (lit ? builder::accent : builder::outline);
        g.drawRect (getLocalBounds(), 2);
        drawCorner (g);
    }

    g.setColour (framed ? (lit ? builder::accent : builder::pageSubText) : (over ? juce::Colours::darkblue : builder::outline));
    g.setFont (buttonFont());
    auto area = getLocalBounds();
    if (chosenTitle.isEmpty())
        return g.drawText (title, area, juce::Justification::centred);
    const int lineHeight = (getHeight() - 10) / 2;
    g.drawText (title, area.withY (4).withHeight (lineHeight), juce::Justification::centred);
    g.drawText (chosenTitle, area.withY (lineHeight + 6).withHeight (lineHeight), juce::Justification::centred);
}
