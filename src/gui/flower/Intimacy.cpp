// What intimacy brings: its levels, and the one that two friends have reached.
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"

// Levels are looked up by number from 0 upwards, and a missing entry marks the end of the table.
class Intimacy final : public UIer {
public:
    explicit Intimacy(const Args& args) : UIer("QinMiDu.QinMiDu") {
        setDialog();
        const int intimacy = args.get<int>();
        const Value& levels = GetConfig("sns")["snsData"];
        // Climbs while the next level exists and its need is met, so needs must rise with the
        // level. With needs of 0, 100 and 300, an intimacy of 150 stops at level 1, and exactly
        // 300 reaches level 2.
        int now = 0;
        while (levels[now + 1] && levels[now + 1]["intimacy"].toInt() <= intimacy) ++now;
        const Value &level = levels[now], &next = levels[now + 1];
        showName(getControl<Label>("Text_DengJi"), level);
        setText("Text_QinMiDu", fmt::format("亲密度：{}", intimacy));
        // The gap to the next level: 300 - 150 leaves 150 points to gain.
        setText("Text_XiaJi",
            next ? fmt::format("再增加{}点可达到“{}”", next["intimacy"].toInt() - intimacy, next["name"].text()) : "已达到最高等级");

        const auto row = takeRow("Button_Hang");
        auto& list = getControl<ListView>("ListView");
        for (int lev = 0; levels[lev]; ++lev) {
            auto& shown = *list.push(row->clone());
            if (auto* button = dynamic_cast<Button*>(&shown)) button->setSelected(lev == now);
            setText(shown, "Text_Ji", fmt::format("{}级", lev));
            showName(getControl<Label>(shown, "Text_Ming"), levels[lev]);
            setText(shown, "Text_XuYao", fmt::format("亲密度{}", levels[lev]["intimacy"].toInt()));
            setText(shown, "Text_JiaCheng", levels[lev]["desc"].text());
        }
        // Starts three levels before the current one, so level 5 gives item 2. The max keeps
        // levels 0 to 2 from going negative, which would wrap to a huge size_t.
        list.jumpToItem(static_cast<size_t>(std::max(0, now - 3)));
    }

private:
    static void showName(Label& label, const Value& level) {
        label.setText(level["name"].text());
        label.setTextColor(GameConfig::ColorMap::item(level["color"].toInt()));
    }
};

WINDOW("flower.Intimacy", Intimacy)
