// The looks of mounts: those of the stages, and those that are activated with their items and rise by stars.
#include "controls/AttrLines.h"
#include "core/config/GameDataConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/pop/UIManager.h"
#include "ctrl/events/DeleteTestController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/growth/RideController.h"
#include "ctrl/role/RoleController.h"
#include "gui/common/StarUpPage.h"
#include "gui/ride/RideModel.h"
#include "ride.pb.h"

namespace {

// Supplies StarUpPage with the mounts' looks and carries out what the player does with them.
// looks() joins the configured rows with the state in RideController, star() describes one star of
// a look, and raise() sends a request or leads to where the item is found. The answers end in
// refresh(), so nothing is changed here ahead of them.
constexpr int kUi = 58, kTestLogins = 567, kTestReward = 21051;  // the closed test gives a mount for logins,
constexpr int kRecharge = 303, kTotalsTab = 6, kTotalsReward = 21050;  // and recharges after the opening another

}  // namespace

class RideStarUp final : public StarUpPage {
public:
    explicit RideStarUp(const Args& args)
        : StarUpPage({.layout = "ZuoQiXiTong.zuoqihuaxing", .looks = "zuoqi", .uiId = kUi}, {MountConfig::System, MountConfig::Activity}) {
        const auto* item = args.find<BagItem>(1);  // its tips lead here, too
        // Argument 1 is either an item from the bag, whose effect names the mount, or the bid
        // itself. If it yields 0, the worn mount is chosen.
        const int wanted = item ? ItemConfig::infoOf(item->bid).effect["mount"].toInt() : args.get<int>(1);
        chooseFirst(MountConfig::Activity, wanted ? wanted : ride_.rideInfo.bid);
        on([this](const msg::s12601&) { refresh(); });
        on([this](const msg::s12604& d) {
            if (d.code() == 1) refresh();
        });
        on([this](const msg::s12607& d) {
            // Comes before the test of the code, so that a refused activation counts as answered,
            // too.
            activation.answered();
            if (d.code() == 1) refresh();
        });
    }

private:
    std::vector<Look> looks(int type) const override {
        std::vector<Look> all;
        for (const Value& row : MountConfig::getMountListByType(type)) {
            Look look{.bid = row["bid"].toInt(), .itemBid = row["itemBid"].toInt(), .name = row["name"].text()};
            look.isActive = ride_.isRideAct(look.bid);
            const RideController::RideStar* star = ride_.getRideStarData(look.bid);
            if (star) look.star = star->star, look.progress = star->star_progress;
            // Asks for the star after the present one: with star 2 the row of 3, without star data
            // the row of 0. If there is no such row, missing keeps its default.
            if (MountConfig::getMountStarDataByStar(look.bid, star ? star->star + 1 : 0)) look.missing = 1;
            all.push_back(std::move(look));
        }
        return all;
    }
    std::optional<Star> star(int bid, int star) const override {
        const Value& row = MountConfig::getMountStarDataByStar(bid, star);
        if (!row) return {};
        const std::map<int, double> attrs = MountConfig::getLookAttr(bid, star);
        RoleController::Attributes sum;
        // Added up, since several codes may share one atom; assigning would keep only the last
        // value for the power.
        for (const auto& [code, value] : attrs) sum[GameDataConfig::getGameInfo("role_attr", code)["atom"].text()] += value;
        return Star{row["itemBid"].toInt(), row["progressMax"].toInt64(), AttrLines::listOf(attrs),
            RoleController::getInstance().getPowerByArgs(sum)};
    }
    int wornBid() const override { return ride_.rideInfo.bid; }
    void showModel(Node& panel, int bid) override { showRideModel(panel, bid); }
    void wear(int bid) override { ride_.c12604(bid); }
    void raise(const Look& look) override {
        // With the item at hand, an active look sends 1 and rises, while an inactive one sends 0
        // by way of activation, which s12607 answers.
        if (Hooks::bagItemNum(look.itemBid) > 0)
            return look.isActive ? ride_.c12607(look.bid, 1) : activation([&] { ride_.c12607(look.bid, 0); });
        // From here on the item is lacking. The two special rewards lead to their events only
        // while the look is inactive and the event applies; every other case falls through to the
        // item's tips.
        if (look.itemBid == kTestReward && !look.isActive && DeleteTestController::getInstance()._isDelTest)
            return void(UIManager::loadUILayer(kTestLogins, Tag{3}));
        if (look.itemBid == kTotalsReward && !look.isActive && Hooks::openActivityTimeLeft(GameConfig::openServerID::totalRecharge) > 0) {
            // Set before the window is loaded, so that the wish is already there when it is built.
            RechargeActController::getInstance().isScrollToBottom = true;
            return void(UIManager::loadUILayer(kRecharge, Tag{kTotalsTab}));
        }
        ItemTips{.bid = look.itemBid, .uiId = kUi}.show();
    }

    RideController& ride_ = RideController::getInstance();
};

WINDOW("ride.RideStarUp", RideStarUp)
