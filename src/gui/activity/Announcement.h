// A page that announces what goes on elsewhere in the game, and leads there:
//
//     struct DailyDropDouble final : Announcement {
//         DailyDropDouble() : Announcement("XianShiHuoDong.EWaiDiaoLuo", ActivityIconId::dailyDropDouble, "word_xianshihuo_diaoluo", [] { UIManager::loadUILayer(316); }) {}
//     };
//
// Its layout is an Include of XianShiHuoDong.XuanGao, which says what the words and the button are.
#pragma once

#include <vector>

#include "gui/activity/ActivityPage.h"

class Announcement : public ActivityPage {
protected:
    Announcement(std::string_view layout, int activity, std::string_view banner, std::function<void()> go = {});  // none: no button

    // A line about it, such as what is doubled today. Without any it stays away.
    void tell(std::string_view text);
    void tellDungeons(const std::vector<int>& types);  // the names of these
    // What goes on only at certain hours counts down to their beginning, then to their end. Before them, the picture is grey.
    enum Phase { Coming, Open, Over };
    void showPhase(Phase phase, int64_t until, std::function<void()> passed = {});
    void setGoOpen(bool isOpen) { getControl<Button>("Button_Go").setEnabled(isOpen); }
};
