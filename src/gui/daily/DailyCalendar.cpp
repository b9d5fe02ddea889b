// The activities of the week, day by day, each at its hours.
#include <algorithm>

#include "core/config/DailyConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/DailyController.h"
#include "engine/base/Clock.h"

// Builds the whole week in its constructor: seven columns, each filled with the entries of its
// day, and a mark on the one that is today. For each column entriesOf picks the listed activities
// that are on that weekday and turns their opening times into entries sorted by hour. Touching a
// row opens the tips for the activity it stands for.
class DailyCalendar final : public UIer {
public:
    DailyCalendar() : UIer("RiChangXiTong.ZhouLi"), row_(takeRow("Panel_HuoDong")) {
        const int today = Clock::local(GM::getCurServerTime()).tm_wday + 1;
        for (int place = 1; place <= 7; ++place) {  // from Monday on
            // Days count from Sunday as 1, like today above. Place 1 gives 1 % 7 + 1 = 2, Monday;
            // place 7 gives 0 + 1 = 1, Sunday.
            const int day = place % 7 + 1;
            Node& column = getControl(fmt::format("Panel_Tian{}", place));
            setText(column, "Text_Tian", "周" + GameConfig::WeekDayCN(day));
            getControl(column, "Image_JinTian").setVisible(day == today);
            getControl<ListView>(column, "List_HuoDong").fill(*row_, entriesOf(day), [this](Node& row, const Entry& entry) {
                setText(row, "Text_Ming", DailyConfig::getDataById(entry.id)["name"].text());
                setText(row, "Text_ShiJian", entry.hours);
                setControlTouch(row, [id = entry.id] { UIManager::addTipLayer(UIer::create("daily.DailyTips", Args(id))); });
            });
        }
    }

private:
    struct Entry {
        std::string hours;
        int id;
    };

    static std::vector<Entry> entriesOf(int day) {
        std::vector<Entry> all;
        for (const int id : DailyConfig::getActListByIndex(DailyConfig::Time)) {
            const Value& row = DailyConfig::getDataById(id);
            const bool isOn = std::ranges::any_of(row["week"].items(), [day](const Value& one) { return one.toInt() == day; });
            if (!isOn || !DailyController::getInstance().isListed(id)) continue;
            // Each opening time makes an entry of its own, so an activity with two of them stands
            // twice in the column.
            for (const Value& time : row["openTime"].items())
                all.push_back({fmt::format("{:02}:{:02}-{:02}:{:02}", time.at(0).at(0).toInt(), time.at(0).at(1).toInt(),
                                   time.at(1).at(0).toInt(), time.at(1).at(1).toInt()),
                    id});
        }
        // Sorting the text sorts by time only because hours and minutes are padded to two digits:
        // "09:30" comes before "10:00", while "9:30" would come after it.
        std::ranges::stable_sort(all, {}, &Entry::hours);
        return all;
    }

    const std::unique_ptr<Node> row_;
};

WINDOW("daily.DailyCalendar", DailyCalendar)
