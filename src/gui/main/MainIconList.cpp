// The entries of an icon group, below its icon. A tap beside them closes the list.
#include <algorithm>

#include "core/config/MainUIConfig.h"
#include "core/pop/IconMenu.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "engine/node/Stage.h"

// Shows the open entries of one group in a window that hangs below the group's icon and widens
// with their number. The constructor fills it before it works out the place, which depends on the
// width; events about activities, logins and red dots fill it again. A tap on an entry closes the
// list and opens the entry's window.
class MainIconList final : public UIer {
public:
    // The group, and the place of its icon on the screen.
    explicit MainIconList(const Args& args) : UIer("BaseSystem.TuBiaoLieBiao"), group_(args.get<int>()), entry_(takeRow("Button_Entry")) {
        setDialog(0);
        show();
        const Vec2 icon = args.get<Vec2>(1);
        setAnchor(0.5f, 1);
        const float half = size().width / 2, margin = half + 8;
        // Keeps 8 units free at the sides: on a screen of 1000, a list of 300 under an icon at 950
        // gets clamp(950, 158, 842), so its middle stands at 842. std::max keeps the bounds in
        // order on a narrow screen, as std::clamp requires.
        setPosition(std::clamp(icon.x, margin, std::max(margin, Stage::size().width - margin)), icon.y - 14);
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_OPEN_SERVER_TIME, EVNET_ACTIVITY_ICON, EVENT_SEVEN_LOGIN_INFO}) on(event, refresh);
        on(EVENT_MAINUI_RED_TIPS, refresh);
    }

private:
    void show() {
        constexpr size_t kMostInView = 8;
        const auto entries = MainUIConfig::getGroupOpenList(group_);
        auto& list = getControl<ListView>("List_Entries");
        const float around = size().width - list.size().width, one = entry_->size().width + list.margin();
        // With 40 around the list and 90 for each entry, 3 entries give 310, 12 count as 8 and
        // give 760, and none gives 130, as one would.
        setWidth(around + one * static_cast<float>(std::clamp(entries.size(), size_t{1}, kMostInView)));
        list.fill(*entry_, entries, [this](Node& button, const Value& entry) {
            const std::string& name = entry["button"].text();
            button.setName(name);
            getControl<Image>(button, "Image_Icon").setPicture("UIImages/" + entry["icon"].text());
            setText(button, "Text_Name", entry["name"].text());
            GM::updateRedPoint(&button, IconMenu::get() && IconMenu::get()->hasRedTips(name));
            // Copies the entry, since `entries` is gone by the time of a tap.
            setControlTouch(button, [this, entry] {
                close();
                UIManager::loadUILayer(entry["index"].toInt(), Tag{entry["page"].toInt()});
            });
        });
        getControl("Text_None").setVisible(entries.empty());
    }

    const int group_;
    const std::unique_ptr<Node> entry_;
};

WINDOW("main.MainIconList", MainIconList)
