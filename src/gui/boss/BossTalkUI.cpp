// What a boss has to say, with its portrait, over the scene for some seconds. New words take the place of the former ones.
#include "core/config/ObjectsConfig.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"

class BossTalkUI final : public UIer {
public:
    explicit BossTalkUI(const Args& args) : UIer("DaBaoXiTong.BossDuiHua") {
        constexpr double kShown = 4;
        if (Node* former = GetMainUI() ? GetMainUI()->find(layout().name()) : nullptr) former->parent()->removeFromParent();
        setLayerType(LT_DIALOG);
        bind({.bottom = 130});
        const int monBid = args.get<int>(1);
        getControl<Image>("Image_touxiang").setPicture(ResPathManager::getMonBody(monBid));
        if (const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(monBid)) setText("Text_Ming", monster->name);
        getControl<RichText>("Text_Hua").setText(args.get<std::string>());
        after(kShown, [this] { removeFromParent(); });
    }
};

WINDOW("boss.BossTalkUI", BossTalkUI)
