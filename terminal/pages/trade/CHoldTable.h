#pragma once

// What the account holds, as the session keeps it. The key of a row is its stock: "SH600000". Message thread.

#include "pages/trade/CPositionTable.h"

class CHoldTable : public CPositionTable
{
public:
    CHoldTable();
    ~CHoldTable() override;

    void updateRows();

private:
    int positionsCallback = -1;
};
