#pragma once

// The table of the trading pages: dark in every theme, sorted by a click on a caption. Message thread.

#include "widgets/table/CCommonTable.h"

class CPositionTable : public CCommonTable
{
public:
    explicit CPositionTable (int rowHeight = 28, int headerHeight = 30);

    void setColumns (const std::vector<Column>&);               // their widths follow the table's
};
