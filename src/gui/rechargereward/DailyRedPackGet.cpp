// A red packet that was opened: who gave it, what was in it, and what the others have found.
#include <algorithm>

#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "faction.pb.h"

// Shows a single answer about an opened packet: its giver, the gold found by the player and the
// shares of all. Everything is drawn once in the constructor from the answer in args; the window
// sends no request and listens to no event. As a template it serves the daily and the faction
// packets alike, provided that both answers offer pack(), gold(), list() and gold_all().
template <class Answer> class RedPackGet final : public UIer {
public:
    explicit RedPackGet(const Args& args) : UIer("XianShiHuoDong.HongBaoLingQu") {
        const auto d = args.get<Answer>();
        setLayerType(LT_DIALOG);
        const msg::RedPack& pack = d.pack();
        ResPathManager::getRoleHead({.career = pack.career(),
            .face_id = pack.face_id(),
            .rid = pack.rid(),
            .srv_id = pack.srv_id(),
            .imageHead = &getControl<Image>("Image_Head")});
        setText("Text_Name", fmt::format("{}的红包", pack.name()));
        setText("Text_JinE", std::to_string(d.gold()));
        // The amount and the text in its place exclude each other: 0 gold hides the row and shows
        // the text.
        getControl("Row_JinE").setVisible(d.gold() > 0);
        getControl("Text_LingWan").setVisible(d.gold() <= 0);

        // The highest share must be known before the first row is filled, hence a pass of its own.
        // Equal shares are all marked: of 5, 8 and 8, both eights are.
        int most = 0;
        for (const msg::RedPackShare& share : d.list()) most = std::max(most, share.gold());
        // A local is enough for the row, as the list is filled only this once.
        const auto row = takeRow("Panel_Hang");
        getControl<ListView>("ListView_LingQu").fill(*row, d.list(), [this, most](Node& line, const msg::RedPackShare& share) {
            setText(line, "Text_Ming", share.name());
            setText(line, "Text_YuanBao", std::to_string(share.gold()));
            getControl(line, "Text_ZuiJia").setVisible(share.gold() == most);
        });
        setText("Text_ZongE", fmt::format("{}人领取，共{}元宝", d.list_size(), d.gold_all()));
    }
};

using DailyRedPackGet = RedPackGet<msg::s13626>;
using FactionRedPackGet = RedPackGet<msg::s11477>;
WINDOW("rechargereward.DailyRedPackGet", DailyRedPackGet)
WINDOW("faction.FactionRedPackGet", FactionRedPackGet)
