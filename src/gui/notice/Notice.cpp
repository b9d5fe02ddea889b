// The game's notices, as the gateway gives them. An opener that has the text already hands it over.
#include "core/pop/UIer.h"
#include "core/system/autoconfig.h"
#include "engine/host/Web.h"

// Shows a notice as rich text in a scrolling list. A text passed by the opener is shown at once;
// otherwise a waiting line stands there until the gateway has answered.
class Notice final : public UIer {
public:
    explicit Notice(const Args& args) : UIer("CommonUI.GongGao") {
        setTouchable(true);
        setControlTouch("ButtonYes", &Notice::close);
        startUIEffect(0);
        if (const auto* text = args.find<std::string>()) showText(*text);
        else ask();
    }

private:
    void ask() {
        showText("正在获取公告…");
        Web::get(*this, "http://" + autoconfig::GATEWAY_HOST + "/notice", [this](const WebAnswer& answer) {
            // A failed request and an empty notice get different messages; any other body is shown
            // as markup.
            showText(!answer.ok() ? "公告获取失败，请稍后再试" : answer.body.empty() ? "暂无公告" : answer.body);
        });
    }
    void showText(const std::string& markup) {
        auto& list = getControl<ListView>("ListView");
        // On the way through ask() this runs twice, so the waiting line has to go before the
        // answer is added.
        list.clear();
        auto text = std::make_unique<RichText>();
        text->setWidth(list.size().width);
        text->setLineSpace(10);
        text->setText(markup);
        list.push(std::move(text));
    }
};

WINDOW("notice.Notice", Notice)
