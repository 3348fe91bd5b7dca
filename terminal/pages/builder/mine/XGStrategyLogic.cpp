/*
 * Shows a strategy's conditions and model under a title, laid out for widthHint, and keeps the
 * resulting height in contentHeight.
 */
#include "pages/builder/mine/XGStrategyLogic.h"

#include "data/strategy/ConditionTexts.h"
#include "pages/builder/mine/CardStyle.h"

XGStrategyLogic::XGStrategyLogic() : BaseComponent ({}, {})
{
    mine::setUpTitle (titleLabel, L"策略逻辑");
    addAndMakeVisible (titleLabel);
    addAndMakeVisible (panel);
    panel.callbackA = [this] { resized(); };
}

void XGStrategyLogic::setStrategy (const XgStrategyRecord& strategy)
{
    const ConditionTexts texts (strategy);
    panel.setData (texts.conditions, texts.model);
}

void XGStrategyLogic::resized()
{
    if (widthHint <= 0)
        return;
    titleLabel.setBounds (0, 0, 104, 24);
    panel.setBounds (0, titleLabel.getBottom() + 16, widthHint, panel.layoutForWidth (widthHint));
    // callbackA runs only when the height has changed; an owner that answers it with a new layout
    // would otherwise be called again by that layout.
    if (const auto height = panel.getBottom(); std::exchange (contentHeight, height) != height && callbackA)
        callbackA();
}
