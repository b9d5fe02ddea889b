// What automatic battle picks up, buys and sells.
#include "core/config/SetConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/start/SetController.h"

class SetHangUp final : public UIer {
public:
    // The row is taken out of the layout before either list is filled, since both use it as their
    // template.
    SetHangUp() : UIer("SheZhiXiTong.GuaJiSheZhi"), row_(takeRow("Panel_Hang")) {
        show("ListView_ShiQu", kPickUp);
        show("ListView_GuaJi", kSwitch);
    }

private:
    enum ButtonType { kSwitch = 2, kPickUp = 3 };
    static constexpr int kHangUpPage = 2;

    // Keeps, in the order of the table, the rows that belong to this page, have the wanted btnType
    // and a non-zero isShow. A new setting thus needs a table row and no code here.
    void show(const char* list, int buttonType) {
        std::vector<Value> settings;
        for (const Value& row : SetConfig::getAllSetInfo().items())
            if (row["type"].toInt() == kHangUpPage && row["btnType"].toInt() == buttonType && row["isShow"].toInt())
                settings.push_back(row);
        getControl<ListView>(list).fill(*row_, settings, [this](Node& line, const Value& setting) {
            setText(line, "Text_Name", setting["name"].text());
            setText(line, "Text_Desc", setting["desc"].text());
            auto& box = getControl<CheckBox>(line, "CheckBox");
            const int id = setting["id"].toInt();
            // The state is set before the callback is attached, so filling a line can't reach
            // playerSets() as if the player had chosen.
            box.setChecked(SetController::getInstance().getSetInfoById(id));
            box.onChange([id](bool on) { SetController::getInstance().playerSets(id, on); });
        });
    }

    std::unique_ptr<Node> row_;
};

WINDOW("set.SetHangUp", SetHangUp)
