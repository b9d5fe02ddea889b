// Red packets from players who had something to celebrate.
#include "controls/CellList.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/events/RedPackets.h"
#include "gui/activity/ActivityPage.h"

// Lists the red packets and opens one on a touch. The answer to c13625 replaces the whole list,
// while the event for a single packet only marks that one as opened; both then redraw from packs_.
// Opening goes through ask_ as c13626. If its answer carries code 0, or if s13627 arrives, the
// full list is asked for again.
class DailyRedPack final : public ActivityPage {
public:
    DailyRedPack() : ActivityPage("XianShiHuoDong.XianShiHuoDong15", GameConfig::ActivityIconId::dailyRedPack, "word_xinchun_tianjiang") {
        on(EVENT_DAILY_REDPACK_LIST, [this](const msg::s13625& d) {
            std::vector<msg::RedPack> packs(d.red_list().begin(), d.red_list().end());
            // The second sort has the last word and this one only settles its ties. Packets
            // already listed go by their old position; new ones are not found, all compare as the
            // end, and so stay ordered by status. With A and B on screen, an answer of C empty, B,
            // D full, A becomes A, B, D, C.
            std::ranges::stable_sort(packs, {}, &msg::RedPack::status);
            std::ranges::stable_sort(packs, {}, [this](const msg::RedPack& pack) {
                return std::ranges::find(packs_, pack.red_id(), &msg::RedPack::red_id);
            });  // they keep their places
            // Replaced only after sorting, since the sort looks up the old positions in packs_.
            packs_ = std::move(packs);
            show();
        });
        on(EVENT_DAILY_REDPACK_ITEM, [this](const msg::s13626& d) {
            for (msg::RedPack& pack : packs_)
                if (pack.red_id() == d.red_id()) pack.set_status(Opened);
            show();
        });
        on([this](const msg::s13626& d) {
            ask_.answered();
            if (!d.code()) redPackets_.c13625();  // others were faster, or an answer was lost
        });
        on([this](const msg::s13627&) { redPackets_.c13625(); });
        redPackets_.c13625();
    }

private:
    // The values are compared with the status in the messages and also give the sorting order, so
    // full packets come first and empty ones last.
    enum Status { Full, Opened, Empty };

    void show() {
        cells_.fill(packs_, [this](Node& cell, const msg::RedPack& pack) {
            const bool isFull = pack.status() == Full;
            setText(cell, "TextLaiYuan", GetConfig("daily")["red"][pack.red_bid()].text());
            setText(cell, "TextName", pack.name());
            ResPathManager::getRoleHead({.career = pack.career(),
                .face_id = pack.face_id(),
                .rid = pack.rid(),
                .srv_id = pack.srv_id(),
                .imageHead = &getControl<Image>(cell, "ImageTouXiang")});
            getControl<Image>(cell, "Image_1")
                .setPicture(isFull ? "UIImages/bangpai_hongbao_xiao.png" : "UIImages/bangpai_hongbao_kaixiao.png");
            getControl(cell, "TextYiLingWan").setVisible(pack.status() == Empty);
            auto& button = getControl<Button>(cell, "Button_1");
            // An opened packet keeps its button under another title, while an empty one loses it.
            // The cell itself can still be touched in either case.
            button.setVisible(pack.status() != Empty);
            button.setTitle(Language::get("faction", isFull ? 43 : 32));
            GM::updateRedPoint(&button, isFull);
            // Cell and button send the same request. The id is copied, because packs_ may have
            // been replaced by the time of the touch.
            for (Node* touched : {&cell, static_cast<Node*>(&button)})
                setControlTouch(*touched, [this, id = pack.red_id()] { ask_([this, id] { redPackets_.c13626(id); }); });
        });
    }

    RedPackets& redPackets_ = RedPackets::getInstance();
    std::vector<msg::RedPack> packs_;
    CellList cells_{getControl<ListView>("ListView_HongBao"), takeRow("Panel_Hang")};
    const AskOnce ask_{*this};
};

WINDOW("rechargereward.DailyRedPack", DailyRedPack)
