/*
 * Adds to an activity page a button that leads elsewhere, a line of words and a clock for the
 * current phase. Subclasses call these parts independently, as far as they need them.
 */
#include "gui/activity/Announcement.h"

#include "controls/Countdown.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"

Announcement::Announcement(std::string_view layout, int activity, std::string_view banner, std::function<void()> go)
    : ActivityPage(layout, activity, banner) {
    // Tested before the move below, after which go could no longer tell.
    getControl("Button_Go").setVisible(static_cast<bool>(go));
    setControlTouch("Button_Go", std::move(go));
}

void Announcement::tell(std::string_view text) {
    setText("Text_NeiRong", text);
    getControl("Row_NeiRong").setVisible(!text.empty());
}

void Announcement::tellDungeons(const std::vector<int>& types) {
    std::string names;
    // Types without a name are skipped; if none has one, tell gets an empty text and hides the
    // row.
    for (const int type : types)
        if (const std::string& name = GetConfig("misc")["dung_type_name"][type].text(); !name.empty())
            names += (names.empty() ? "" : "、") + name;
    tell(names);
}

void Announcement::showPhase(Phase phase, int64_t until, std::function<void()> passed) {
    auto& time = getControl<Label>("Text_KaiQiDaoJiShi");
    getControl("Row_JieDuan").setVisible(true);
    getControl<Image>("Image_XuanChuan1").setGrey(phase == Coming);
    setText("Text_JieDuan", phase == Coming ? "距离开启：" : phase == Open ? "距离结束：" : "");
    // Over uses neither until nor passed, just a fixed text.
    if (phase != Over) return Countdown::show(time, until, std::move(passed));
    Countdown::hide(time);
    time.setVisible(true);
    time.setText(Language::get("rechargeAct", 6));
}
