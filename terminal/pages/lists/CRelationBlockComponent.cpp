#include "pages/lists/CRelationBlockComponent.h"

#include "frame/Commands.h"
#include "mdlink/instruments.h"

CRelationBlockComponent::CRelationBlockComponent (const juce::String& name, const juce::String& title)
    : BaseComponent (name, title), sectorView (name, title), stockView (name, title)
{
    // The tables carry the panel's name, so that the page follows them; what is sent to that name is for the panel.
    ComponentRouter::getInstance()->registerComponent (name, this);

    sectorView.setTableType (6);
    stockView.setTableType (7);
    for (auto* view : { static_cast<CQuotationViewBase*> (&sectorView), &stockView })
        addAndMakeVisible (view);

    sectorView.onRelationRowSelected = [this] (const std::string& code)
    {
        v1::stBlock sector;
        v1::QNdata_GetBlockInfo (code, sector);
        stockView.setListSource (sector.blockId, currentCode, -1);
    };
}

void CRelationBlockComponent::setPageProperties (const juce::var& entry)
{
    const auto show = [this, &entry] (CQuotationViewBase& view, const juce::String& caption, int tableType)
    {
        if (auto* properties = entry.getDynamicObject())
            properties->setProperty ("labelText", caption);
        view.setPageProperties (entry);
        if (&view == &sectorView)
            view.getQuotationData()->sortField = QuoteField::none;                  // they come in the market's own order
        view.setTableType (tableType);
    };
    show (sectorView, L"所属板块", 6);
    show (stockView, L"所属板块个股", 7);
    resized();
}

void CRelationBlockComponent::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (getMessageData (command) && int (command["FunctionNo"]) == commands::stockChosen)
        takeText (command["Code"].toString());
}

void CRelationBlockComponent::takeText (const juce::String& code)
{
    if (code.isEmpty())
        return;
    // A stock that was chosen in this panel leads the page on; the user goes on through the same sector.
    const auto isOwnChoice = code == stockView.getSelectedCode();
    currentCode = code;
    loadRelatedSectors (code, isOwnChoice ? sectorView.getSelectedCode() : juce::String());
}

void CRelationBlockComponent::loadRelatedSectors (const juce::String& code, const juce::String& sectorToKeep)
{
    std::vector<v1::stBlock> sectors;
    v1::QNdata_getRelationBlockWithObj (code.toStdString(), sectors);
    std::vector<std::string> codes;
    for (auto& sector : sectors)
        codes.push_back (sector.blockCode);

    if (codes.empty())
        stockView.setListSource ({}, {}, 0);
    sectorView.showSectors (codes, sectorToKeep);
}

void CRelationBlockComponent::resized()
{
    auto area = getLocalBounds();
    sectorView.setBounds (area.removeFromLeft (int (float (getWidth()) * 0.39f)).withTrimmedRight (1));
    stockView.setBounds (area);
}
