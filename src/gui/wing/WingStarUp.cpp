// The looks of wings, which are activated with their items and rise by stars.
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/growth/WingController.h"
#include "engine/base/Format.h"
#include "gui/common/StarUpPage.h"
#include "gui/wing/WingModel.h"
#include "wing.pb.h"

// Feeds the shared star page with the data of wings. The base page asks through the overridden
// methods for the looks of a type, the values of a star and the look that is worn, and hands back
// the wish to wear or raise one. Those wishes only become requests to the controller; the page is
// refreshed when message 13901 or an event about stars or state arrives.
class WingStarUp final : public StarUpPage {
public:
    explicit WingStarUp(const Args& args)
        : StarUpPage({.layout = "ChiBangXiTong.ChiBangHuaXing",
                         .looks = "chibang",
                         .power = "BitmapFontLabel_1",
                         .gain = "BitmapFontLabel_2",
                         .gainBox = "Image_JianTou",
                         .uiId = 434},
              {WingConfig::Base, WingConfig::Activity}) {
        // A wanted look of 0 means none was asked for, and the page begins with the one now worn.
        const int wanted = args.get<int>(1), bid = wanted ? wanted : wings_.wingInfo.show_bid;
        chooseFirst(WingConfig::getWingTypeByBid(bid), bid);
        on([this](const msg::s13901&) { refresh(); });
        on([this](const msg::s13903&) { activation.answered(); });
        on(EVENT_WING_STAR_UP, [this] { refresh(); });
        on(EVENT_WING_STATE_CHANGE, [this] { refresh(); });
    }

private:
    std::vector<Look> looks(int type) const override {
        std::vector<Look> all;
        for (const Value& row : WingConfig::getWingListByType(type)) {
            Look look{.bid = row["bid"].toInt(), .itemBid = row["itemBid"].toInt(), .name = row["name"].text()};
            if (WingController::isLocked(look.bid)) look.lock = fill(Language::get("wing", 8), numToChar(row["careerSub"].toInt()));
            // Star data exists only for looks that are activated, so its presence sets isActive
            // and its absence leaves the look's defaults.
            if (const WingController::WingStar* star = wings_.getWingStarData(look.bid)) look.isActive = true, look.star = star->star;
            look.progress = wings_.getCurWingPro(look.bid);
            look.missing = wings_.getMissing(look.bid);
            all.push_back(std::move(look));
        }
        return all;
    }
    std::optional<Star> star(int bid, int star) const override {
        const Value& row = WingConfig::getWingStarDataByStar(bid, star);
        if (!row) return {};
        const Value& next = WingConfig::getWingStarDataByStar(bid, star + 1);
        // The price belongs to the star to be reached. With five stars, star 3 takes item and
        // count from row 4, while star 5 has no next row: it names the item of its own row with a
        // count of 0. Attributes and score are those of the current star.
        const Value& cost = (next ? next : row)["item"];
        return Star{cost.at(0).toInt(), next ? cost.at(1).toInt64() : 0, row["attr"], row["score"].toInt64()};
    }
    int wornBid() const override { return wings_.wingInfo.show_bid; }
    void showModel(Node& panel, int bid) override { showWingModel(panel, bid); }
    void wear(int bid) override { wings_.c13904(bid); }
    void raise(const Look& look) override {
        // The request's second value is 2 for another star and 1 for activation. Only activation
        // goes through the guard that message 13903 reports to.
        if (look.isActive) wings_.c13903(look.bid, 2);
        else activation([&] { wings_.c13903(look.bid, 1); });
    }

    WingController& wings_ = WingController::getInstance();
};

WINDOW("wing.WingStarUp", WingStarUp)
