// All that the fashions give together, and what the fashion level adds.
#include "controls/AttrLines.h"
#include "core/config/RoleFashionConfig.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

class RoleFashionBagTips final : public UIer {
public:
    RoleFashionBagTips() : UIer("JueSeXiTong.ShiZhuangJiaCheng") {
        setDialog();
        on(EVENT_ROLE_FASHION_UPDATE, &RoleFashionBagTips::show);
        show();
    }

private:
    // Reads everything from RoleController again, so it can run at any time. Text_Wu stands in for
    // the attribute lines when the activated fashions give none.
    void show() {
        const RoleController& role = RoleController::getInstance();
        const auto attrs = RoleFashionConfig::getFashionAttrByMap(role.activeFashionLs);
        AttrLines::show(getControl("Column_Attr"), attrs);
        getControl("Text_Wu").setVisible(attrs.empty());

        const Value &level = RoleFashionConfig::getFashionBag(role.fashionLev),
                    &next = RoleFashionConfig::getFashionBag(int64_t{role.fashionLev} + 1);
        setText("Text_DengJi", fill(Language::get("rolebag", 1), role.fashionLev));
        setText("Text_ZhanLi", fmt::format("战力 +{}", level["power"].toInt64()));
        setText("Text_Next", next ? fmt::format("下一级战力 +{}", next["power"].toInt64()) : "已达最高等级");
    }
};

// RoleFashionTab opens this window by its name, from Btn_JiaCheng.
WINDOW("rolenew.RoleFashionBagTips", RoleFashionBagTips)
