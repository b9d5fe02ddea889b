// The one dialog that asks, reports and warns.
//
//     SysDialogNewBox::show({.msgId = 1601, .params = {name}, .callback = [=] { ... }});
//     SysDialogNewBox::show({.msg = "确定退出游戏", .type = 2, .callback = quit});
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/pop/UIer.h"
#include "engine/base/Value.h"

class Box;

class SysDialogNewBox final : public UIer {
public:
    enum Type { Ok = 1, YesNo = 2, NoButton = 3 };
    struct Options {
        int msgId = 0;  // a row of the notices: it decides texts, buttons, box and countdown
        std::vector<std::string> params = {};  // plain texts for "pa1", "pa2", ...
        std::string msg = {};  // the caller's own text, with markup
        int type = Ok;  // its buttons
        std::string title = {};
        std::function<void()> callback = {};  // confirmed; also at once, when the player wants no more of this notice
        std::function<void()> callbackCancel = {};  // refused by the no button
        bool notCloseSelf = false;  // stays after yes
        bool hideClose = false;
        bool showbg = true;
        int uiLevel = 300;
        bool selected = false;  // the don't-ask-again box
        bool ends = false;  // tells of the end of the connection or the game: ends a guide and shows
    };
    // Nothing when it is skipped: a guide runs, or the player wants no more of this notice.
    static SysDialogNewBox* show(const Options& options);

    void setRichText(std::string_view markup);
    void setTitle(std::string_view title);
    void setType(int type);
    void addItemIcon(std::unique_ptr<Node> icon);
    void setCloseState(bool staysAfterYes) { staysAfterYes_ = staysAfterYes; }

    // The notices that the player wants no more of, until the session ends.
    static void setQuickTips(int msgId, bool muted = true);
    static bool isHaveQuickTips(int msgId);

private:
    explicit SysDialogNewBox(const Options& options);
    void useNotice(const Value& notice);
    void confirm(bool alwaysCloses);
    void refuse();
    void countDown(const std::string& caption, int seconds);
    void grow();  // when it is too low for its message

    Options options_;
    bool staysAfterYes_ = false;
    Box* area_;  // the text and what comes with it, below each other
    RichText* text_;
    CheckBox* check_ = nullptr;
};
