// A plain warning over a scene that has no main screen yet: a text to confirm.
//
//     WarningUI::show("登录服务器失败,请确认后重连!", [this] { play(); });
#pragma once

#include "core/pop/UIer.h"

class WarningUI final : public UIer {
public:
    // `flag`: with a button; without one the text only tells, and the caller closes it. In front of everything in `scene`,
    // which is the running one when it is left out. An earlier warning makes way.
    static WarningUI* show(std::string_view text, std::function<void()> confirmed = nullptr, bool flag = true, Node* scene = nullptr);

private:
    WarningUI(std::string_view text, bool flag, std::function<void()> confirmed);
};
