#pragma once

enum class EOperateSimTradeType { buy, sell, cancel };
