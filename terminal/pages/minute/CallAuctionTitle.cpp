/*
 * Sets three small buttons in a row and hands clicks on close and widen to the owner through
 * onClose and onSwitch, doing nothing while these are empty. A click on the switch leaves its
 * picture as it is until the owner calls setExpanded(). The pictures are set at construction and
 * again after a change of look, since the close picture depends on the theme.
 */
#include "pages/minute/CallAuctionTitle.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

static const wchar_t* const helpText =
    L" 集合竞价是指股票每个交易日上午9:15至9:25，交易所对这段时间内接收的买卖申报实行一次性集中撮合的竞价方式。\r\n 图示说明\r\n"
    L" 1、分时图折线为股票匹配价的走势\r\n 2、成交量上部柱线是未匹配量，下部柱线为匹配量。红色代表未匹配量在买方一侧，绿色代表未匹配量在卖方一侧\r\n"
    L" 交易原则\r\n 1、有效价格范围内选取成交量最大的价位；\r\n 2、高于成交价格的买进申报与低于成交价格的卖出申报全部成交；\r\n"
    L" 3、与成交价格相同的买方或卖方至少一方全部成交。两个以上价位符合上述条件的，上海证券交易所规定使未成交量最小的申报价格成为成交价格。"
    L"若仍有两个以上申报价格符合条件，取其中间价为成交价。深圳证券交易所取距收盘价最近的价位为成交价。集合竞价的所有交易以同一价格成交。"
    L"集合竞价未成交的部分，自动进入连续竞价。\r\n"
    L" 申报规定\r\n 每个交易日9:15至9:25（深证包括9:15至9:25和14:57至15:00），证券交易所交易主机接受参与竞价交易的申报。\r\n"
    L" 撤单规定\r\n 在9:20之前，委托未成交，委托人可以变更和撤销委托，9:20之后委托不可撤单。若集合竞价的委托未成交，则在开盘后可以撤单。\r\n"
    L" 模式说明\r\n 1、【智能开启】在每个交易日盘前9:15~9:25自动开启集合竞价，9:25之后自动关闭。\r\n"
    L" 2、【保持开启】始终在分时图上显示集合竞价。\r\n 3、【保持关闭】始终不显示集合竞价。";

static constexpr int buttonSize = 20;

CallAuctionTitle::CallAuctionTitle() : help (helpText)
{
    for (auto* button : { &close, &widen })
    {
        button->setWantsKeyboardFocus (false);
        addAndMakeVisible (button);
    }
    help.setNoShift();                               // this header is narrower than any text
    addAndMakeVisible (help);
    close.onClick = [this] { if (onClose) onClose(); };
    widen.onClick = [this] { if (onSwitch) onSwitch(); };
    // Gives both image buttons their first pictures; they would otherwise stay blank until the
    // look changes.
    CallAuctionTitle::lookAndFeelChanged();
}

void CallAuctionTitle::setExpanded (bool should)
{
    expanded = should;
    ImageSetMgr::setButtonImages (&widen, expanded ? pictures::auctionCollapse : pictures::auctionExpand);
}

// resized() takes 65 pixels: 20 for close, a gap of 5, 20 for help and 20 for the switch. The
// limit of 67 leaves 2 between the last two.
bool CallAuctionTitle::hasRoom() const               { return getWidth() >= 3 * buttonSize + 7; }

void CallAuctionTitle::lookAndFeelChanged()
{
    const int theme = CLookAndFeelMgr::getInstance()->getStyleIndex();
    const auto normal = getBuiltinImage (theme, pictures::Builtin::chartClose), over = getBuiltinImage (theme, pictures::Builtin::chartCloseHover);
    // Hover and pressed share one picture; the leading false keeps the size that resized() gives.
    close.setImages (false, true, true, normal, 1.0f, {}, over, 1.0f, {}, over, 1.0f, {});
    setExpanded (expanded);
}

void CallAuctionTitle::resized()
{
    auto area = getLocalBounds().withHeight (buttonSize);
    close.setBounds (area.removeFromLeft (buttonSize));
    area.removeFromLeft (5);
    help.setBounds (area.removeFromLeft (buttonSize).withSizeKeepingCentre (16, 16));
    widen.setBounds (area.removeFromRight (buttonSize));
}
