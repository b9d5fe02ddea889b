// How strong the role is for its level, and the windows in which it grows.
#include "core/config/StrongConfig.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"

namespace {

// Rates the role's power against the band for its level and lists the ways to raise it, each with
// a button that opens it. The two halves refresh apart: the rating on changes of the role, the
// ways on EVENT_FORCE_UP. Both are also drawn once on opening. The grades run from best to worst,
// and one index serves the letter, the band's threshold and the panel, so S is band[0] and
// Panel_Ji1.
constexpr char kGrades[] = {'S', 'A', 'B', 'C', 'D'};

}  // namespace

class PowerRecommand final : public UIer {
public:
    PowerRecommand() : UIer("ZhanLiXiTong.NewZhanLi"), row_(takeRow("Panel_Hang")) {
        const Refresh power(*this, [this] { showPower(); });
        // Both events are needed, since the power is read from roleInfoVo and the level that picks
        // the band from roleBaseVo.
        on(EVENT_ROLE_INFO_CHANGE, power);
        on(EVENT_ROLE_BASE_CHANGE, power);
        on(EVENT_FORCE_UP, Refresh(*this, [this] { showWays(); }));
        showPower();
        showWays();
    }

private:
    void showPower() {
        const RoleController& role = RoleController::getInstance();
        const int64_t power = role.roleInfoVo.power;
        const auto band = StrongConfig::getBand(role.roleBaseVo.lev);
        setText("FntFightNum", std::to_string(power));
        // Without a band for this level only the plain power is shown. The rating is switched on
        // again here once a band exists.
        for (const char* rating : {"Image_PingJi", "Text_ChaJu", "Image_Line1", "Column_PingJi"})
            getControl(rating).setVisible(!band.empty());
        if (band.empty()) return;
        // getGrade counts from 1. It is capped at the number of letters and then made an index: 3
        // becomes 2, the letter B, and 7 becomes 4, the letter D.
        const size_t grade = std::min(static_cast<size_t>(StrongConfig::getGrade(role.roleBaseVo.lev, power)), std::size(kGrades)) - 1;
        getControl<Image>("Image_PingJi").setPicture(fmt::format("UIImages/common_word_{}.png", kGrades[grade]));
        // The goal is the next better grade. At B, with band[1] at 5000 and a power of 4200, the
        // text asks for 800 more to reach A. S has nothing above it and must not read band[grade -
        // 1].
        setText(
            "Text_ChaJu", grade ? fmt::format("再提升{}战力可达{}级", band[grade - 1] - power, kGrades[grade - 1]) : "战力已远超同级仙友");
        for (size_t i = 0; i < std::min(band.size(), std::size(kGrades)); ++i) {
            Node& line = getControl(fmt::format("Panel_Ji{}", i + 1));
            getControl(line, "Image_Dang").setVisible(i == grade);
            setText(line, "Text_Name", fmt::format("{}级", kGrades[i]));
            setText(line, "Text_Num", std::to_string(band[i]));
            // Both colours are set each time, because the line lit before a change of grade has to
            // lose its highlight.
            for (const char* text : {"Text_Name", "Text_Num"})
                getControl<Label>(line, text).setTextColor(i == grade ? Color{255, 220, 154} : Color{175, 186, 192});
        }
    }

    void showWays() {
        const ForceUpController& hints = ForceUpController::getInstance();
        getControl<ListView>("ListView_TuJing")
            .fill(
                *row_, hints.getWays(),
                [&](Node& row, const Value& way) {
                    getControl<Image>(row, "Image_Icon").setPicture(fmt::format("icon/strong/{}.png", way["id"].toInt()));
                    setText(row, "Text_Name", way["name"].text());
                    getControl(row, "Text_Due").setVisible(hints.isDue(way));
                    // The entry is copied into the handler, which runs after the filling is over.
                    setControlTouch(getControl(row, "Button_QianWang"), [way] { ForceUpController::open(way); });
                },
                [](const Value& way) { return way["id"].toInt(); });
    }

    std::unique_ptr<Node> row_;
};

WINDOW("power.PowerRecommand", PowerRecommand)
