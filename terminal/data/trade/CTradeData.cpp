#include "data/trade/CTradeData.h"

static CTradeData* instance = nullptr;

CTradeData* CTradeData::getInstance()       { return instance != nullptr ? instance : instance = new CTradeData(); }
void CTradeData::deleteInstance()           { delete std::exchange (instance, nullptr); }

FundRecord::FundRecord()                    { cashBalanceAmt = cashAvailableAmt = cashAvailableFrzAmt = preferredCapitalAmt = grossAssetAmt = marketValue = mdlink::invalidDouble; }
CTradeData::CTradeData() = default;
CTradeData::~CTradeData() = default;
void CTradeData::timerCallback() {}
void CTradeData::start (std::function<void (bool)>) {}
void CTradeData::connectServer (const std::string&, int) {}
void CTradeData::login (const juce::String&, const juce::String&, LoginResult) {}
void CTradeData::logout (std::function<void (bool, std::string)>) {}
void CTradeData::startRefresh() {}
void CTradeData::refreshAll() {}
void CTradeData::queryPosition() {}
void CTradeData::querySecuAccount() {}
void CTradeData::queryFund() {}
void CTradeData::queryMatch() {}
void CTradeData::queryOrder (bool) {}
void CTradeData::entrustOrder (const qntd::EntrustOrderInfo&, EntrustResult) {}
void CTradeData::cancelOrder (const std::string&, const std::string&, CancelResult) {}
void CTradeData::bankTransfer (const qntd::BankTransferReq&, TransferResult) {}
void CTradeData::queryBankAcct (ListResult<BankAcctInfo>) {}
void CTradeData::queryBankTransLog (ListResult<BankTransLogInfo>) {}
void CTradeData::queryHisOrder (const qntd::HisOrderReq&, ListResult<HisOrderInfo>) {}
void CTradeData::queryHisMatch (const qntd::HisOrderReq&, ListResult<HisMatchInfo>) {}
double CTradeData::getSellableQty (const juce::String&) const { return 0; }
const AccountInfo& CTradeData::findShareholderAccount (const std::string&) const { return currentAccount; }
void CTradeData::setChangeCallbacks (std::weak_ptr<void>, std::function<void()>, std::function<void()>) {}
std::string CTradeData::getSystemVolumeInfo() const { return {}; }
std::string CTradeData::getDiskInfo() const { return {}; }
std::string CTradeData::getCpuId() const { return {}; }
std::string CTradeData::getComputerName() const { return {}; }
std::string CTradeData::getVolumeSerial() const { return {}; }
std::string CTradeData::getLocalAddress() const { return {}; }
std::string CTradeData::getPublicAddress() const { return {}; }
std::string CTradeData::getMacAddress() const { return {}; }
juce::String CTradeData::makeQuoteCode (const juce::String& exchCode, const juce::String& secuCode) { return (exchCode == "SSE" ? "SH" : "SZ") + secuCode; }
std::string CTradeData::quoteCodeFromSecuCode (const std::string&) { return {}; }
std::string CTradeData::getCounterSystem() { return {}; }
juce::String CTradeData::brokerErrorText (const std::string&) { return {}; }
