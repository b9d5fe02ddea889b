// UI id 469: a split build lacks the map that the player wants to enter, and offers to download the rest of the game. The download goes on
// when the window is closed; the strip at the top of the main screen then tells how far it is.
#include "core/patch/Updator.h"
#include "core/pop/UIer.h"
#include "core/system/EventManager.h"
#include "core/system/SystemUtils.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/host/Device.h"

class SplitDownload final : public UIer {
public:
    SplitDownload() : UIer("CommonUI.ZiYuanXiaZai") {
        setDialog();
        setControlTouch("Button_XiaZai", [this] {
            Updator::start();  // done at once where nothing is left
            if (Updator::isDownloading()) showRunning();
        });
        setControlTouch("Button_HouTai", &SplitDownload::close);
        on(EVENT_UPDATOR_PROGRESS, &SplitDownload::showProgress);
        on(EVENT_UPDATOR_STOP, [this] { offer("下载中断了，请检查网络后继续。", "继续下载"); });
        on(EVENT_UPDATOR_COMPLETE, &SplitDownload::showDone);
        if (Updator::isDownloading()) showRunning();
        else
            Updator::checkDownloadConfig([this](int64_t bytes) {
                const bool isMobile = SystemUtils::getRealNetStatus() == Device::Mobile;
                offer(fmt::format("前方地图的资源尚未下载，共{}。{}", sizeOf(bytes),
                          isMobile ? "您正在使用移动网络，下载会消耗流量。" : "下载完成后即可前往。"),
                    "立即下载");
            });
    }

private:
    static std::string sizeOf(int64_t bytes) { return fmt::format("{:.1f}MB", static_cast<double>(bytes) / (1 << 20)); }

    void offer(std::string_view words, std::string_view button) {
        setText("Text_ShuoMing", words);
        getControl<Button>("Button_XiaZai").setTitle(button);
        show(false);
    }
    void show(bool isRunning) {
        getControl("Bar_JinDu").setVisible(isRunning);
        getControl("Button_HouTai").setVisible(isRunning);
        getControl("Button_XiaZai").setVisible(!isRunning);
    }
    void showRunning() {
        setText("Text_ShuoMing", "正在下载资源，您可以继续游戏。");
        show(true);
    }
    void showProgress(const UpdatorProgress& progress) {
        showRunning();
        const int64_t all = std::max<int64_t>(progress.totalProgress, 1);
        getControl<ProgressBar>("Bar_JinDu").setPercent(100 * static_cast<float>(progress.curProgress) / static_cast<float>(all));
        setText("Text_JinDu", fmt::format("{} / {}", sizeOf(progress.curProgress), sizeOf(progress.totalProgress)));
    }
    void showDone() {
        const bool hasReward = RoleController::getInstance().isGetSplitReward();
        offer("资源已全部下载完成，可以前往新的地图了！", hasReward ? "领取奖励" : "确  定");
        setControlTouch("Button_XiaZai", [this, hasReward] {
            if (hasReward) RoleController::getInstance().c10251();
            close();
        });
    }
};

WINDOW("SplitDownload", SplitDownload)
