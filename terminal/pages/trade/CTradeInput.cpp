#include "pages/trade/CTradeInput.h"

#include <random>
#include <set>

#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "data/trade/CTradeData.h"
#include "pages/trade/TradeOutcomes.h"
#include "pages/trade/TradePrompt.h"
#include "pages/trade/TradeStyle.h"
#include "widgets/dialogs/QNBubble.h"

static constexpr int searchShares = 1, captionWidth = 84, popupHeight = 168, quickGroup = 10, wholeCode = 6;
static constexpr double dearest = 9999.99, mostShares = 1e9;
enum { codeLabel, nameLabel, typeLabel, priceLabel, fundsLabel, mostLabel, quantityLabel };

bool HistoryEditor::keyPressed (const juce::KeyPress& key)
{
    if (key == juce::KeyPress::tabKey || key == juce::KeyPress::returnKey) return onEntered && onEntered (key);
    if (key.isKeyCode (juce::KeyPress::tabKey)) return false;   // back to the field before
    if (key.getKeyCode() >= juce::KeyPress::F1Key && key.getKeyCode() <= juce::KeyPress::F12Key) return false;
    const auto character = key.getTextCharacter();
    return MyEditor::keyPressed (character >= 'a' && character <= 'z' && ! key.getModifiers().isAnyModifierKeyDown()
                                     ? juce::KeyPress (key.getKeyCode(), {}, character - 'a' + 'A') : key);
}

void HistoryEditor::focusLost (FocusChangeType cause)
{
    // Half a code stays while the user looks at another window.
    const bool isInWindow = getTopLevelComponent()->isParentOf (getCurrentlyFocusedComponent());
    const juce::ScopedValueSetter<bool> clearing (clearOnFocusLoss, clearOnFocusLoss && isInWindow);
    Marked::focusLost (cause);
    if (sharedSearchBox != nullptr) sharedSearchBox->grabFocusOnKey = true;
}

//==============================================================================
CTradeInput::CTradeInput (CStockInfoFiveTrade& panel, EOperateSimTradeType side)
    : levels (panel), direction (side), colour (side == EOperateSimTradeType::buy ? trade::buy : trade::sell), priceEditor (colour),
      quantityEditor (colour), submitButton (verb),
      searchPopup (SpiritRecordMgr::statusBarAndTrade, false, searchShares, juce::Colours::black, juce::Colours::black, true, -1)
{
    const juce::String captions[] = { L"证券代码", L"证券名称", L"报价方式", verb + L"价格", L"可用资金", juce::String (L"最大可") + (isBuying() ? L"买" : L"卖"),
                                      verb + L"数量：" };
    for (std::size_t i = 0; i < std::size (captions); ++i)
    {
        trade::setUpLabel (labels[i], captions[i], trade::caption, 16.0f);
        addAndMakeVisible (labels[i]);
    }
    for (auto* value : { &fundsValue, &maxValue })
    {
        trade::setUpLabel (*value, "--", trade::text);
        addAndMakeVisible (value);
    }

    using Editor = juce::TextEditor;
    trade::setUpEditor (codeBox, 18.0f);
    codeBox.setColour (Editor::textColourId, juce::Colours::white);
    codeBox.setTextToShowWhenEmpty (L"请输入证券代码", trade::caption);
    codeBox.setIndents (10, 2);
    codeBox.onEntered = [this] (const juce::KeyPress& key) { return takeCode (key); };
    codeBox.onTextChange = [this] { leaveStockOfOtherCode(); };
    codeBox.setListener (this);
    codeBox.setPopup (&searchPopup);
    codeBox.iconOnRight = false;
    for (auto* child : codeBox.getChildren())
        if (dynamic_cast<juce::ImageComponent*> (child) != nullptr) child->setVisible (false);

    trade::setUpEditor (nameBox, 18.0f);
    nameBox.setColour (Editor::backgroundColourId, trade::outline);
    nameBox.setIndents (10, 2);
    nameBox.setReadOnly (true);
    nameBox.setEnabled (false);

    setUpComboBox (priceTypeBox, comboLook);
    priceTypeBox.addItem (trade::limitOrder, 1);
    priceTypeBox.setSelectedItemIndex (0, juce::dontSendNotification);
    priceTypeBox.onChange = [this] { priceTypeChanged(); };

    priceEditor.setRange (0, 0, dearest, 0.01, false);
    priceEditor.setEmptyText ("--");
    priceEditor.onChange = [this]
    {
        sent.clear();
        if (priceEditor.getText() != juce::String (defaultPrice, 2)) defaultPrice = 0;
        if (! isBuying() || ! isLimit()) return;
        if (isOwnPrice()) clearQuantity();                      // else the form fills it in while he types how many
        updateMost();
    };
    priceEditor.onEntered = [this] { quantityEditor.takeFocus(); };
    quantityEditor.decimals = 0;
    takeNumbers (quantityEditor.getBox(), 0);                   // of any length: what is too much is refused, not made less
    quantityEditor.onChange = [this]
    {
        sent.clear();
        markPart (0);                                           // typed: no longer the half or the third
    };
    quantityEditor.onEntered = [this]
    {
        if (isTooMany())                         refuse (checkInputs(), false);
        else if (quantityEditor.getValue() > 0)  submitButton.grabKeyboardFocus();
    };
    for (auto* editor : { &priceEditor, &quantityEditor }) editor->onTyped = [this, editor] { takeNextCode (*editor); };

    using namespace colours;
    const std::pair<const wchar_t*, int> parts[] = { { L"全仓", 1 }, { L"1/2", 2 }, { L"1/3", 3 }, { L"1/4", 4 }, { L"1/5", 5 } };
    for (const auto& [text, divisor] : parts)
    {
        auto& button = *quickButtons.emplace_back (std::make_unique<CHvButton> (juce::String (text)));
        button.setFont (makeYaHeiFont (16.0f));
        button.setClickingTogglesState (true);
        button.setRadioGroupId (quickGroup);
        button.setWantsKeyboardFocus (false);
        button.setMouseClickGrabsKeyboardFocus (false);
        button.setEnabled (false);
        button.onClick = [this, part = divisor] { takePart (part); };
        const juce::Colour rest (0xff1c1f27), over (0xff3a4053), pale (0xffcccccc);
        trade::setColours (button, { { buttonBackground, rest }, { buttonBackgroundOver, over }, { buttonBackgroundOn, over }, { buttonText, pale },
                                     { buttonTextOver, juce::Colours::white }, { buttonTextOn, juce::Colours::white }, { buttonOutline, juce::Colour (0xff333333) },
                                     { buttonOutlineOver, juce::Colour (0xffa4acc7) }, { buttonBackgroundDisabled, rest }, { buttonTextDisabled, pale } });
        addAndMakeVisible (button);
    }
    submitButton.setFont (makeYaHeiFont (18.0f));
    trade::setColours (submitButton, { { buttonBackground, colour }, { buttonBackgroundOver, colour.brighter (0.15f) }, { buttonBackgroundOn, colour },
                                       { buttonText, juce::Colours::white }, { buttonTextOver, juce::Colours::white }, { buttonTextOn, juce::Colours::white },
                                       { buttonOutline, colour }, { buttonOutlineOver, juce::Colours::white } });
    submitButton.setMouseClickGrabsKeyboardFocus (false);       // or the next Return would start the order anew
    submitButton.onClick = [this] { submit(); };

    for (auto* child : std::initializer_list<juce::Component*> { &codeBox, &nameBox, &priceTypeBox, &priceEditor, &quantityEditor, &submitButton })
        addAndMakeVisible (child);
    searchPopup.setTitleVisible (false);
    searchPopup.setListener (this);
    addChildComponent (searchPopup);

    levels.onPriceSelected = [this] (double price)
    {
        if (isLimit()) priceEditor.setValue (price);            // a market order is protected by more than the price of the moment
        quantityEditor.takeFocus();                             // the click may have left the keys to the code
    };
}

CTradeInput::~CTradeInput()
{
    levels.onPriceSelected = nullptr;
    levels.onLevels = nullptr;
    priceTypeBox.setLookAndFeel (nullptr);
    codeBox.setListener (nullptr);
    searchPopup.setListener (nullptr);
}

//==============================================================================
// The stock

void CTradeInput::setCode (const juce::String& quoteCode)
{
    if (const auto& info = goodsInfoOf (quoteCode.toStdString()); ! info.code.empty()) setStock (info);
}

void CTradeInput::spiritItemPicked (v1::ObjInfo item, const juce::String&, int, int)
{
    if (item.code.empty() || item.isIndex()) return;
    setStock (item);
    takeFocus();
}

void CTradeInput::spiritNothingPicked (const juce::String& text)
{
    if (text.isNotEmpty()) QNBubble::showTipOver (this, keyboardspirit::nothingFound (text));
}

// Nothing of the stock before stays in force, nor its price, nor its limits.
void CTradeInput::setStock (const v1::ObjInfo& info)
{
    clearStockFields();
    stock = info;
    refused = nullptr;
    codeBox.clearOnFocusLoss = false;
    codeBox.setText (juce::String (stock.shortCode), false);
    if (codeBox.hasKeyboardFocus (false)) codeBox.selectAll();
    nameBox.setText (juce::String (stock.name) + (isTraded() ? L"" : L" 不可交易"), false);
    searchPopup.setVisible (false);
    for (const auto& button : quickButtons) button->setEnabled (isTraded());

    const juce::String code (stock.code);
    priceTypeBox.clear (juce::dontSendNotification);
    priceTypeBox.addItemList (trade::priceTypesFor (code), 1);
    priceTypeBox.setSelectedItemIndex (0, juce::dontSendNotification);

    levels.onLevels = [this] (const FiveLevelRecord& record) { takePrice (record); };
    levels.setStockCode (code);
    refreshAccount();
    if (onStockChanged) onStockChanged (code);
}

void CTradeInput::clearStockFields()
{
    stock = {};
    defaultPrice = 0;
    pricedOn = 0;
    nameBox.clear();
    priceTypeBox.setSelectedItemIndex (0, juce::dontSendNotification);
    labels[priceLabel].setText (verb + L"价格", juce::dontSendNotification);
    priceEditor.setEnabledState (true);
    priceEditor.clear();
    clearQuantity();
    fundsValue.setText ("--", juce::dontSendNotification);
    for (const auto& button : quickButtons) button->setEnabled (false);
    levels.setStockCode ({});
}

// Cut or pasted: the box says so only later, and not at all once the user has gone on.
void CTradeInput::leaveStockOfOtherCode()
{
    if (! stock.code.empty() && codeBox.getText() != juce::String (stock.shortCode)) clearStockFields();
}

void CTradeInput::takeAnswer (const std::string& orderReference, bool wasRefused)
{
    if (sent != orderReference) return;
    refused = wasRefused ? &quantityEditor.getBox() : nullptr;
    if (! wasRefused)
    {
        codeBox.setText ({}, false);
        codeBox.clearOnFocusLoss = true;
        clearStockFields();
    }
    // The keys wait in the code for the next order, or are on their way there from the question; while that is open, startNextOrder()
    // follows.
    else if (codeBox.hasKeyboardFocus (false))          goOn (refused);
    else if (getCurrentlyFocusedComponent() == nullptr) sys::gui::returnKeys (refused);
}

// The price of the other side: there is none before the auction. At a limit, where nobody is on that side, it is the limit. A market
// order may be filled up to the day's limit, else the exchange cancels it once the market has moved. A share in its first days has none:
// there the exchange takes orders up to 2 % beyond the other side.
double CTradeInput::usualPrice (const FiveLevelRecord& record) const
{
    const auto [other, own, limit] = isBuying() ? std::tuple (record.sellPrices[0], record.buyPrices[0], record.limitUpPrice)
                                                : std::tuple (record.buyPrices[0], record.sellPrices[0], record.limitDownPrice);
    if (record.code != stock.code) return 0;
    if (isLimit())                 return other <= 0 && own == limit ? limit : other;
    return limit > 0 ? limit : isBuying() ? std::floor (other * 102 + 0.001) / 100 : std::ceil (other * 98 - 0.001) / 100;
}

// The first of each day. It may come after the user's own.
void CTradeInput::takePrice (const FiveLevelRecord& record)
{
    constexpr int day = 24 * 60 * 60, timeZone = 8 * 60 * 60;
    const double price = usualPrice (record);
    const auto today = (record.time + timeZone) / day;
    if (! hasValue (price) || price <= 0 || pricedOn == today) return;
    pricedOn = today;
    if (! priceEditor.isOn() || (isOwnPrice() && priceEditor.getValue() > 0)) return;
    defaultPrice = price;
    priceEditor.setValue (price);
}

void CTradeInput::takeNewPrice()
{
    pricedOn = 0;
    takePrice (levels.getLevels());
}

//==============================================================================
// How much

void CTradeInput::refreshAccount()
{
    const auto* session = CTradeData::getInstance();
    if (stock.code.empty() || session == nullptr) return;
    funds = session->getFundRecord().cashAvailableAmt;
    fundsValue.setText (hasValue (funds) ? formatDecimals (funds, 2) : juce::String ("--"), juce::dontSendNotification);
    const double sellable = session->getSellableQty (juce::String (stock.code));
    if (isBuying())                updateMost();
    else if (hasValue (sellable))  setMaxSellQuantity (int (juce::jmin (mostShares, juce::jmax (0.0, sellable))));
    else                           showMost (-1);
}

void CTradeInput::clearQuantity()
{
    quantityEditor.clear();
    markPart (0);
    showMost (-1);
}

void CTradeInput::markPart (int divisor)
{
    for (int i = 0; i < int (quickButtons.size()); ++i)
        quickButtons[std::size_t (i)]->setToggleState (i + 1 == divisor, juce::dontSendNotification);
}

void CTradeInput::showMost (juce::int64 most)
{
    shownMost = most;
    if (most < 0) maxQuantity = 0;
    maxValue.setText (most < 0 ? juce::String ("--") : juce::String (most), juce::dontSendNotification);
}

void CTradeInput::updateMost()
{
    if (! isBuying() || stock.code.empty()) return;
    const auto most = hasValue (funds) ? trade::largestPurchase (funds, isLimit() ? priceEditor.getValue() : usualPrice (levels.getLevels())) : -1;
    if (most < 0) showMost (-1);
    else          setMaxBuyQuantity (most);
}

void CTradeInput::setMaxBuyQuantity (juce::int64 most)
{
    const auto board = trade::boardOf (stock);
    const auto steps = trade::stepsOf (board);
    maxQuantity = int (juce::jmin (most, trade::mostInOneOrder (board, isLimit())));
    quantityEditor.setRange (steps.minimum, steps.floor, maxQuantity, steps.step, steps.single);
    showMost (most);
}

void CTradeInput::setMaxSellQuantity (int most)
{
    const auto steps = trade::stepsOf (trade::boardOf (stock));
    maxQuantity = most;
    quantityEditor.setRange (steps.minimum, steps.floor, most, steps.step, steps.single);
    showMost (most);
}

void CTradeInput::takePart (int divisor)
{
    quantityEditor.takeFocus();                                 // what is typed next is another quantity
    quantityEditor.setValue (double (trade::quantityOfPart (trade::boardOf (stock), juce::jmax (juce::int64 (0), shownMost), divisor)));
    markPart (divisor);
}

void CTradeInput::priceTypeChanged()
{
    sent.clear();
    const bool limit = isLimit(), protects = ! limit && trade::isShanghai (juce::String (stock.code));
    const juce::String caption (protects ? L"保护限价" : verb + L"价格");
    if (labels[priceLabel].getText() != caption) priceEditor.clear();       // his own was meant for something else
    labels[priceLabel].setText (caption, juce::dontSendNotification);
    priceEditor.setEnabledState (limit || protects || stock.code.empty());
    takeNewPrice();                                             // else the first quote will fill it in
    if (isBuying())
    {
        clearQuantity();
        updateMost();
    }
}

//==============================================================================
// The order

CTradeInput::Refusal CTradeInput::checkInputs()
{
    const double price = priceEditor.getValue(), quantity = quantityEditor.getValue();
    auto *priceBox = &priceEditor.getBox(), *quantityBox = &quantityEditor.getBox();
    if (stock.code.empty())                             return { L"请输入股票代码", &codeBox };
    if (! isTraded())                                   return { L"暂不支持买卖B股", &codeBox };
    if (price == 0 && priceEditor.isOn())               return { L"请输入" + verb + L"价格", priceBox };
    if (quantity == 0)                                  return { L"请输入" + verb + L"量", quantityBox };
    if (price > dearest)                                return { verb + L"价格无效", priceBox };
    if (quantity != std::floor (quantity))              return { verb + L"数量必须是整数", quantityBox };
    if (isTooMany())                                    return { juce::String (L"超出最大可") + (isBuying() ? L"买" : L"卖") + L"数量", quantityBox };
    return {};
}

trade::OrderDraft CTradeInput::makeDraft() const
{
    trade::OrderDraft draft;
    draft.side = direction;
    draft.board = trade::boardOf (stock);
    draft.isLimit = isLimit();
    draft.price = priceEditor.getValue();
    draft.quantity = juce::int64 (quantityEditor.getValue());
    draft.held = shownMost < 0 ? draft.quantity : maxQuantity;  // not known: the broker decides
    const auto record = levels.getLevels();
    const bool isQuoted = record.code == stock.code;
    if (isQuoted)
    {
        draft.limitUp = record.limitUpPrice;
        draft.limitDown = record.limitDownPrice;
    }
    // A stock in its first days is quoted without limits.
    draft.hasPrice = priceEditor.isOn() && ! (isQuoted && draft.limitUp == 0 && draft.limitDown == 0);
    return draft;
}

void CTradeInput::submit()
{
    if (isCurrentlyBlockedByAnotherModalComponent()) return;    // pressed twice before the question was there
    const SafePointer<CTradeInput> alive (this);
    const bool goesOn = readWhatIsOpen (true);
    if (alive == nullptr) return;
    if (! goesOn) return mendOrder();
    if (refuseHalfCode()) return;
    chooseTypedStock();
    if (stock.code.empty() && ! codeBox.isEmpty()) return;      // told: there is none of that code
    priceEditor.settle();                                       // first: another price takes the quantity along
    quantityEditor.settle();
    if (! isLimit()) takeNewPrice();                            // the market has gone on since the type was chosen
    updateMost();
    const auto part = std::ranges::find_if (quickButtons, [] (const auto& button) { return button->getToggleState(); });
    if (isTooMany() && part != quickButtons.end()) takePart (int (part - quickButtons.begin()) + 1);      // the most is less by now
    if (const auto refusal = checkInputs(); refusal.field != nullptr) return refuse (refusal, false);
    const auto draft = makeDraft();
    if (const auto why = trade::refusalOfPrice (draft); why.isNotEmpty())    return refuse ({ why, &priceEditor.getBox() }, true);
    if (const auto why = trade::refusalOfQuantity (draft); why.isNotEmpty()) return refuse ({ why, &quantityEditor.getBox() }, true);
    const int status = levels.getTradingStatus();
    const auto* notice = status == 8 || status == 9 ? L"此证券已停牌，请关注复牌公告，谨慎投资!"
                       : juce::String (stock.name).contains ("ST") ? L"该股票是风险警示股，请注意风险，谨慎投资!" : nullptr;
    const auto order = makeOrder();                             // as it was checked: the form goes on changing under the notice
    const juce::String name (stock.name);
    const bool wasRead = notice == nullptr || showTradePrompt (notice, false, true) == 1;
    if (alive == nullptr || ! isShowing()) return;
    if (wasRead) submitOrder (order, name);
    else         mendOrder();
}

void CTradeInput::refuse (const Refusal& refusal, bool inDialog)
{
    const SafePointer<CTradeInput> alive (this);
    if (inDialog) showTradePrompt (refusal.why, false, true);
    else          QNBubble::showTipOver (this, refusal.why);
    if (alive != nullptr) goOn (refusal.field);
}

void CTradeInput::goOn (juce::TextEditor* toMend)
{
    refused = toMend;
    mend (refused != nullptr ? *refused : codeBox);
}

std::string CTradeInput::makeOrderReference()
{
    static std::mt19937 random { std::random_device()() };
    static std::set<std::string> ofThisSecond;
    const auto second = "RKZ" + std::to_string (juce::Time::currentTimeMillis() / 1000);
    if (! ofThisSecond.empty() && ! ofThisSecond.begin()->starts_with (second)) ofThisSecond.clear();
    for (;;)
        if (const auto [reference, isNew] = ofThisSecond.insert (second + std::to_string (std::uniform_int_distribution (1000, 9999) (random))); isNew)
            return *reference;
}

qntd::EntrustOrderInfo CTradeInput::makeOrder() const
{
    const auto* session = CTradeData::getInstance();
    const auto& holder = session->findShareholderAccount (stock.code);
    const auto& type = trade::priceTypeOf (priceTypeBox.getText());
    qntd::EntrustOrderInfo order;
    order.operatorInfo = session->getOperatorInfo();
    order.orderReffCode = makeOrderReference();
    order.currencyCode = "CNY";
    order.secuCode = stock.shortCode;
    order.buySellFlagCode = "1";
    order.bizSubTypeCode = "S1";
    order.openCloseFlagCode = isBuying() ? "1" : "A";
    order.hedgeFlagCode = "1";
    order.exchCode = holder.exchCode;
    order.secuAcctCode = holder.secuAcctCode;
    order.orderPriceTypeCode = type.priceCode;
    order.marketPriceTypeCode = type.marketCode;
    order.orderNetPrice = priceEditor.getValue();
    order.orderQty = quantityEditor.getValue();
    return order;
}

void CTradeInput::submitOrder (qntd::EntrustOrderInfo order, const juce::String& name)
{
    if (! order.exchCode.empty())
    {
        codeBox.grabKeyboardFocus();                            // what follows the question is the next order
        if (onOrder) onOrder (order, name);
        return;
    }
    if (! CTradeData::getInstance()->areShareholderAccountsKnown())
        return refuse ({ L"委托未提交：未取得股东账户信息，请点击“刷新”后重试。", &quantityEditor.getBox() }, true);
    refuse ({ trade::isShanghai (juce::String (stock.code)) ? L"未开立上海A股账户，请检查账户权限或联系营业部办理!"
                                                            : L"未开立深圳A股账户，请检查账户权限或联系营业部办理!", &codeBox }, true);
}

//==============================================================================
// Keys

// A form that is filled in, say since before the lock, begins at the code, where Return does nothing: one too many would send it.
void CTradeInput::takeFocus()
{
    if (stock.code.empty() || quantityEditor.getValue() > 0) codeBox.grabKeyboardFocus();
    else                                                     quantityEditor.takeFocus();
}

// A letter is no price and no quantity: it begins the next code.
bool CTradeInput::keyPressed (const juce::KeyPress& key)
{
    if (! juce::CharacterFunctions::isLetter (key.getTextCharacter())) return false;
    codeBox.grabKeyboardFocus();
    return codeBox.keyPressed (key);
}

// After "no" or a refusal it comes into what is to be mended, from whoever types on without a look. In a new order six digits stay a
// quantity where they may be meant for one: whole lots, too, of which too many are refused.
void CTradeInput::takeNextCode (const CAddandSubEditor& editor)
{
    const auto typed = editor.getText();
    if (typed.length() != wholeCode) return;
    const bool isAllowed = ! isTooMany() && trade::refusalOfQuantity (makeDraft()).isEmpty();
    const bool isQuantity = &editor == &quantityEditor && ! typed.startsWithChar ('0') && (isAllowed || typed.endsWith ("00"));
    if (refused != nullptr || ! isQuantity) chooseByCode (typed);
}

// A whole code leaves no choice: the list would only cover the fields.
bool CTradeInput::chooseByCode (const juce::String& typed)
{
    const auto& info = goodsInfoOf (CTradeData::quoteCodeFromSecuCode (typed.toStdString()));
    if (info.code.empty() || info.isIndex()) return false;
    SpiritRecordMgr::getInstance()->addRecord (info, SpiritRecordMgr::statusBarAndTrade);
    spiritItemPicked (info, {}, 0, 0);
    codeBox.grabKeyboardFocus();
    codeBox.moveCaretToEnd();                                   // he may mend it
    return true;
}

// Pasted, it may have blanks around it; Chinese keyboards write wide digits.
juce::String CTradeInput::getTypedCode() const                  { return plainDigits (codeBox.getText().trim()); }

// Fewer digits may be a quantity, typed without a look after a code that matches nothing.
bool CTradeInput::refuseHalfCode()
{
    const auto typed = getTypedCode();
    if (typed.isEmpty() || typed.length() >= wholeCode || ! typed.containsOnly ("0123456789")) return false;
    refuse ({ L"请输入完整的证券代码", &codeBox }, false);
    return true;
}

// The list may be that of another text still.
void CTradeInput::chooseTypedStock()
{
    const juce::KeyPress take (juce::KeyPress::returnKey);
    const auto text = getTypedCode();
    if (text != codeBox.getText()) codeBox.setText (text, false);
    leaveStockOfOtherCode();
    if (! stock.code.empty() || text.isEmpty()) return;
    if (! searchPopup.shows (text))
    {
        searchPopup.setVisible (false);
        searchPopup.handleEditorKey (take, text);
    }
    searchPopup.handleEditorKey (take, text);
    if (stock.code.empty()) goOn (&codeBox);                    // it stays for the user to see, and the next one takes its place
}

// Returns too many, after an order or the lock, stay here: they would send what the form holds, or the next code would become the
// price of the stock before.
bool CTradeInput::takeCode (const juce::KeyPress& key)
{
    leaveStockOfOtherCode();
    if (quantityEditor.getValue() > 0 && key == juce::KeyPress::returnKey) return true;
    if (refused == &codeBox && refuseHalfCode()) return true;
    chooseTypedStock();
    if (stock.code.empty()) return ! codeBox.isEmpty();
    if (priceEditor.isOn()) priceEditor.takeFocus();
    else                    quantityEditor.takeFocus();
    return true;
}

//==============================================================================
// Search

bool CTradeInput::keyTyped (const juce::KeyPress& key, const juce::String& text)
{
    if (text.isEmpty() && key.isKeyCode (juce::KeyPress::escapeKey) && ! searchPopup.isVisible()) return false;
    if (key.isKeyCode (juce::KeyPress::downKey)) refused = nullptr;             // he looks at the list
    // A key that edits nothing leaves the chosen stock alone.
    if (! stock.code.empty() && text == juce::String (stock.shortCode))
    {
        codeBox.setText (text, false);
        codeBox.selectAll();
        return true;
    }
    clearStockFields();
    codeBox.clearOnFocusLoss = true;
    popupPlacementNeeded();
    const auto typed = plainDigits (text.trim());
    return chooseByCode (typed) || searchPopup.handleEditorKey (key, typed);
}

void CTradeInput::emptyBoxClicked()
{
    clearStockFields();
    popupPlacementNeeded();
    searchPopup.showHistory (SpiritRecordMgr::stocks);
}

void CTradeInput::popupPlacementNeeded()
{
    searchPopup.setBounds (codeBox.getX(), codeBox.getBottom(), codeBox.getWidth(), popupHeight);
}

// Below a list or a chart the standard window is low: the rows move together, so that the button stays in sight.
void CTradeInput::resized()
{
    const bool roomy = getHeight() >= roomyHeight;
    const int rowHeight = roomy ? 24 : 20, rowGap = roomy ? 4 : 1;
    auto area = getLocalBounds();
    juce::Component* const fields[] = { &codeBox, &nameBox, &priceTypeBox, &priceEditor, &fundsValue, &maxValue, &quantityEditor };
    for (std::size_t i = 0; i < std::size (fields); ++i)
    {
        auto row = area.removeFromTop (rowHeight);
        labels[i].setBounds (row.removeFromLeft (captionWidth));
        fields[i]->setBounds (row.withTrimmedLeft (7));
        area.removeFromTop (rowGap);
    }
    auto row = area.removeFromTop (rowHeight);
    for (const auto& button : quickButtons)
    {
        button->setBounds (row.removeFromLeft (52));
        row.removeFromLeft (5);
    }
    area.removeFromTop (roomy ? 10 : 3);
    submitButton.setBounds (area.removeFromTop (roomy ? 32 : 26));
    popupPlacementNeeded();
}
