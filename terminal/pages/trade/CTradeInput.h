#pragma once

// The order form: stock, price type, price, quantity. It checks what the exchange asks and hands a whole order to its page; it
// sends nothing itself. Every change of stock empties it. Message thread.

#include "frame/bars/search/KeyboardspiritVariants.h"
#include "frame/bars/search/MyEditor.h"
#include "pages/trade/CAddandSubEditor.h"
#include "pages/trade/CStockInfoFiveTrade.h"
#include "pages/trade/OrderRules.h"
#include "pages/trade/TradeComboBoxLookAndFeel.h"
#include "qntd/qntd.h"

// The stock's code: takes its keys itself, for the list of candidates below it.
class HistoryEditor : public Marked<MyEditor>
{
public:
    explicit HistoryEditor (bool keepFocus) : Marked (keepFocus)    { opensOnFocus = false; }

    std::function<bool (const juce::KeyPress&)> onEntered;      // Return or Tab; false: nothing for it to do here
    bool keyPressed (const juce::KeyPress&) override;
    void focusLost (FocusChangeType) override;
    void resized() override                                     { juce::TextEditor::resized(); }
};

class CTradeInput : public TypedForm,
                    private keyboardspirit::Listener,
                    private MyEditor::Listener
{
public:
    CTradeInput (CStockInfoFiveTrade& levels, EOperateSimTradeType direction);
    ~CTradeInput() override;

    std::function<void (juce::String code)> onStockChanged;     // picked, or taken over from the positions
    std::function<void (qntd::EntrustOrderInfo&, juce::String name)> onOrder;

    void setCode (const juce::String& quoteCode);               // empty: nothing changes
    void setSent (const std::string& orderReference)            { sent = orderReference; refused = nullptr; }
    void takeAnswer (const std::string& orderReference, bool wasRefused);       // then it is to be mended, else the next one is due
    void setWaiting (bool isWaiting)                            { submitButton.setButtonText (isWaiting ? juce::String (L"委托处理中…") : verb); }
    void takeFocus();                                           // to the first field that is still to be filled in
    void startNextOrder()                                       { goOn (refused); }     // what is typed now is its code, unless this one has been refused
    void mendOrder()                                            { goOn (stock.code.empty() ? &codeBox : &quantityEditor.getBox()); }
    void refreshAccount();                                      // money and shares have changed; what was typed stays

    static std::string makeOrderReference();                    // no two alike: an answer is told apart by it

    bool awaitsText() const override                            { return hasKeyboardFocus (true); }     // else it is a code to look at
    bool keyPressed (const juce::KeyPress&) override;

    static constexpr int neededHeight = 196, roomyHeight = 262;
    void resized() override;

private:
    bool isBuying() const                                       { return direction == EOperateSimTradeType::buy; }
    bool isTraded() const                                       { return ! stock.checkType (v1::objBShare); }    // an order pays in yuan
    bool isLimit() const                                        { return priceTypeBox.getText() == trade::limitOrder; }
    bool isOwnPrice() const                                     { return defaultPrice == 0; }
    bool isTooMany() const                                      { return shownMost >= 0 && double (shownMost) < quantityEditor.getValue(); }

    void setStock (const v1::ObjInfo&);
    void clearStockFields();
    void leaveStockOfOtherCode();
    void clearQuantity();
    double usualPrice (const FiveLevelRecord&) const;           // that the form fills in
    void takePrice (const FiveLevelRecord&);
    void takeNewPrice();                                        // in place of the day's first, not of the user's own
    void priceTypeChanged();
    void updateMost();
    void setMaxBuyQuantity (juce::int64);
    void setMaxSellQuantity (int);
    void showMost (juce::int64);
    void takePart (int divisor);
    void markPart (int divisor);                                // 0: none

    bool takeCode (const juce::KeyPress&);
    void takeNextCode (const CAddandSubEditor&);
    bool chooseByCode (const juce::String& typed);
    juce::String getTypedCode() const;
    bool refuseHalfCode();
    void chooseTypedStock();
    void submit();
    struct Refusal { juce::String why; juce::TextEditor* field = nullptr; };    // and where to mend it
    Refusal checkInputs();
    void refuse (const Refusal&, bool inDialog);
    void goOn (juce::TextEditor* toMend);                       // what is typed now changes this one, unless it is the next one's code; none: that is due
    trade::OrderDraft makeDraft() const;
    qntd::EntrustOrderInfo makeOrder() const;
    void submitOrder (qntd::EntrustOrderInfo, const juce::String& name);

    void spiritItemPicked (v1::ObjInfo, const juce::String&, int, int) override;
    void spiritNothingPicked (const juce::String&) override;
    bool spiritKeyPressed (const juce::KeyPress& key) override  { return codeBox.keyPressed (key); }
    bool keyTyped (const juce::KeyPress&, const juce::String& text) override;
    void emptyBoxClicked() override;
    void popupPlacementNeeded() override;

    CStockInfoFiveTrade& levels;
    const EOperateSimTradeType direction;
    const juce::String verb { isBuying() ? L"买入" : L"卖出" };
    const juce::Colour colour;
    TradeComboBoxLookAndFeel comboLook;

    HistoryEditor codeBox { true };
    juce::TextEditor nameBox;
    juce::ComboBox priceTypeBox;
    CAddandSubEditor priceEditor, quantityEditor;
    juce::Label labels[7], fundsValue, maxValue;
    std::vector<std::unique_ptr<CHvButton>> quickButtons;
    CHvButton submitButton;
    HistoryKeyboardspirit searchPopup;

    v1::ObjInfo stock;                                          // its code is empty while there is none
    double funds = 0;
    double defaultPrice = 0;                                    // that the form has filled in; 0 once the user has changed it
    juce::int64 pricedOn = 0;                                   // the day of the last one
    juce::int64 shownMost = -1;                                 // as the label tells it; -1: not known
    int maxQuantity = 0;                                        // after the limits of one order
    std::string sent;                                           // reference of the order that the form shows, until something is changed
    juce::TextEditor* refused = nullptr;                        // what is to be mended; a code there has to be typed whole
};
