#include "pages/stock/SecondaryCom.h"

#include "analytics/Analytics.h"
#include "frame/Messages.h"
#include "frame/page/ReadJson.h"
#include "mdlink/mdlink.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour linkColour (0xff57abe7);

juce::String pageAddress (const juce::String& address)
{
    const juce::String service (std::get<0> (mdlink::readCfg ("servers", "baseWeb")));
    if (service.isNotEmpty() && address.startsWith (service + "/"))
        return "#addr#" + address.substring (service.length());
    return address.startsWithIgnoreCase ("http://") || address.startsWithIgnoreCase ("https://") ? address : juce::String();
}

static void leadTo (CLinkButton& link, const juce::String& address)
{
    link.onClick = [address] { if (address.isNotEmpty()) openWebPage ("MainComponent", address, {}, false); };
}

static void setUpLink (CLinkButton& link)
{
    link.setColour (colours::link, linkColour);
    link.setColour (colours::linkOver, linkColour);
    link.setFont (makeYaHeiFont (22.0f));
}

//==============================================================================

RollingSecondary::RollingSecondary() : link ({})
{
    hold (link);
    setUpLink (link);
    link.addMouseListener (this, false);
}

void RollingSecondary::setContent (const juce::String& text, const juce::String& address)
{
    link.setButtonText (text);
    leadTo (link, address);
    setContentWidth (link.getPreferredWidth());
}

void RollingSecondary::mouseDown (const juce::MouseEvent& event)    { lastMouseX = event.getEventRelativeTo (this).x; }

void RollingSecondary::mouseDrag (const juce::MouseEvent& event)
{
    const int x = event.getEventRelativeTo (this).x;
    moveContent (x - std::exchange (lastMouseX, x));
}

void RollingSecondary::mouseUp (const juce::MouseEvent&)
{
    const std::string what = "战绩播报";
    sys::analytics::track ("Ad_Click", { { "ad_title", what }, { "ad_position", "首页" }, { "ad_type", what },
                                         { "source_page", what }, { "ad_position_number", std::int64_t (0) } });
}

//==============================================================================

SecondaryCom::SecondaryCom() : poolLink ({})
{
    setUpLink (poolLink);
    poolLink.setJustification (juce::Justification::centredLeft);
    nextButton.setFont (makeYaHeiFont (22.0f));
    nextButton.setColour (colours::buttonBackground, juce::Colours::black);
    nextButton.setColour (colours::buttonBackgroundOver, juce::Colours::black);
    nextButton.setColour (colours::buttonText, linkColour);
    nextButton.setColour (colours::buttonTextOver, linkColour);
    nextButton.onClick = [this] { rolling.jumpForward(); };
    for (juce::Component* child : { (juce::Component*) &poolLink, (juce::Component*) &rolling, (juce::Component*) &nextButton })
        addAndMakeVisible (child);
    trackRecord.setListener (this);
    advert.setListener (this);
    requestData();
}

bool SecondaryCom::requestData()
{
    setVisible (false);
    trackRecord.request();
    advert.request();
    return true;
}

void SecondaryCom::paint (juce::Graphics& g)    { g.fillAll (juce::Colours::black); }

void SecondaryCom::resized()
{
    auto area = getLocalBounds();
    poolLink.setBounds (area.removeFromLeft (100));
    nextButton.setBounds (area.removeFromRight (30));
    rolling.setBounds (area);
}

void SecondaryCom::marketingDataChanged()
{
    const auto read = [] (const std::string& text, juce::var& out) { return readJson (juce::String::fromUTF8 (text.data(), int (text.size())), out); };
    juce::var ad, answer, record;
    if (! read (advert.getContent(), ad) || ! ad["data"].isObject() || ! read (trackRecord.getContent(), answer))
        return;
    const bool hidden = ad["data"]["isKtqx"];
    if (! hidden)
    {
        if (! readJson (answer["data"].toString(), record))         // a text that is JSON itself
            return;
        const auto address = pageAddress (ad["data"]["pcLink"].toString());
        poolLink.setButtonText (record["stockPoolName"].toString() + ": ");
        leadTo (poolLink, address);
        rolling.setContent (record["ret"].toString(), address);
    }
    setVisible (! hidden);
}
