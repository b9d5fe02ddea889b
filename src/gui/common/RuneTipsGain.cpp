// What a rune gives, which floor of the tower opens its type, and the ways to get one, which slide out beside it.
#include "controls/AttrLines.h"
#include "controls/RuneIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/RuneConfig.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/common/ItemTipsItemSource.h"

// Shows a rune's attributes and its unlock text in one list. The button toggles a second panel
// with the sources of the item: the tips slide left as it is shown and return as it is hidden.
class RuneTipsGain final : public UIer {
public:
    explicit RuneTipsGain(const Args& args) : UIer("DaoJuTiShiKuang.FuWenHuoQu"), rune_(RuneConfig::getRuneInfoById(args.get<int>())) {
        setDialog(0);
        showRuneName(getControl<Label>("Text_Title"), rune_);
        getControl<Label>("Text_Title").setTextColor(GameConfig::WHITE);  // on the colour of its quality
        getControl<Image>("Image_Title_Bg").setPicture("UIImages/" + GameConfig::ColorMap::image(rune_["qly"].toInt()), true);
        RuneIcon::in(getControl("Image_Box_Bg"), args.get<int>(), RuneIcon::Nameless);
        auto& list = getControl<ListView>("ListView_Zhong");
        for (const AttrLines::Line& line : AttrLines::of(rune_["attr"]))
            list.push(std::make_unique<RichText>(fill("<font color='#FFA650'>%s</font>+%s", line.name, line.value), 20));
        list.push(std::make_unique<RichText>(RuneConfig::getRuneUnlockStr(args.get<int>()), 20, Color{134, 218, 248}));
        setControlTouch("Button_HuoDe", &RuneTipsGain::showItemSource);
    }

private:
    void showItemSource() {
        // The source panel is built on the first press and kept for later ones. Its callback
        // closes this window, which owns the panel.
        if (!source_) {
            source_ = add(
                std::make_unique<ItemTipsItemSource>(Args(rune_["item_bid"].toInt(), std::function<void()>([this] { close(); }))), -1);
            source_->initPos(getControl("Image_Bg").size().height);
        }
        constexpr double kTime = .5;
        constexpr float kOverlap = 10;
        Node& panel = getControl("Panel_TiShiKuang");
        isOut_ = !isOut_;
        getControl("ButtonClose").setVisible(!isOut_);
        isOut_ ? source_->playShowAction() : source_->playHideAction();
        // Half the panel's width less the overlap: a panel of 400 moves by 200 - 10 = 190.
        const float away = panel.size().width / 2 - kOverlap;
        // A slide still running is stopped first, or two moves would pull the panel to different
        // places when the button is pressed quickly.
        panel.stopActions();
        // The resting place is read once, before the first slide. Read again later, it could be
        // the shifted place or one halfway, and the panel would drift with each press.
        if (!home_) home_ = panel.position();
        panel.run(Act::moveTo(kTime, *home_ - Vec2{isOut_ ? away : 0, 0}));
    }

    // A reference to the configuration's row, not a copy, so that row must outlive the window.
    const Value& rune_;
    ItemTipsItemSource* source_ = nullptr;
    std::optional<Vec2> home_;
    bool isOut_ = false;
};

WINDOW("common.RuneTipsGain", RuneTipsGain)
