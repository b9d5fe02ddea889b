// All runes at their best quality: what they give, and which floor of the tower opens them.
#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/RuneIcon.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "ctrl/items/RuneController.h"

// Gathers one rune id for each type at quality kBest and fills a cell for each with icon, name,
// attributes and unlock text. Tapping a cell opens the details of that rune on top.
class RuneALLList final : public UIer {
public:
    RuneALLList() : UIer("FuWenXiTong.FuWenZongLan") {
        setDialog();
        std::vector<int> ids;
        for (const Value& type : RuneConfig::getRuneList().items())
            if (const int id = RuneConfig::getRuneId(type.toInt(), kBest); RuneConfig::getRuneInfoById(id)) ids.push_back(id);
        cells_.fill(std::move(ids), [this](Node& cell, int id) {
            const Value& rune = RuneConfig::getRuneInfoById(id);
            // The icon leaves out the name because the cell has a label of its own for it.
            RuneIcon::in(getControl(cell, "Panel_FuWen"), id, RuneIcon::Nameless);
            showRuneName(getControl<Label>(cell, "Text_Name"), rune);
            AttrLines::show(getControl(cell, "Column_ShuXing"), rune["attr"]);
            auto& unlock = getControl<Label>(cell, "Text_JieSuo");
            unlock.setText(RuneConfig::getRuneUnlockStr(id));
            // Reaching the floor is enough: with floor 30 needed, tower 30 is green and 29 is red.
            unlock.setTextColor(RuneConfig::getTypeFloor(rune["type"].toInt()) <= RuneController::getInstance().curRuneTowerId
                    ? GameConfig::GREEN
                    : GameConfig::RED);
            setControlTouch(cell, [id] { UIManager::addTipLayer(create("common.RuneTipsGain", Args(id))); });
        });
    }

private:
    static constexpr int kBest = 4;
    CellList cells_{getControl<ListView>("ListView"), takeRow("Panel_Position")};
};

WINDOW("rune.RuneALLList", RuneALLList)
