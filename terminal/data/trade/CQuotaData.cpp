#include "data/trade/CQuotaData.h"

CQuotaData::~CQuotaData() = default;
void CQuotaData::startQuotes (int, bool) {}
void CQuotaData::stopQuotes() {}
