// Base of the windows that show a group of exchanges: what it gives, how often today, and for what.
//
//     struct DungeonTestExchange final : ExchangeWindow {
//         DungeonTestExchange() : ExchangeWindow("FuBenXiTong.XunZhangDuiHuan", 369, ExchangeController::kMedals) {}
//     };
//
// Its layout includes CommonUI.DuiHuan.
#pragma once

#include "controls/CellList.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "engine/base/Value.h"

class ExchangeWindow : public UIer {
protected:
    ExchangeWindow(std::string_view layout, int uiId, int group, int type = 0);  // 0: goods of all types in that group
    virtual void take(const Value& goods);  // the role has what that takes

private:
    void show();
    void exchange(const Value& goods);
    const int uiId_, group_, type_;
    CellList cells_;
    const AskOnce ask_{*this};
};
