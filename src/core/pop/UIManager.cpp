/*
 * Opens, finds and closes windows by module name, and keeps the running list that ties those names
 * to them. loadUILayer passes its checks, closes a window of the same module, creates a new one,
 * records it and adds it to the main screen; closeRunningUILayer undoes that and shows the main
 * screen again when no other normal window needs it hidden. The list holds weak references, so the
 * public lookups first drop entries whose window has gone. Tips and panels go in through
 * addTipLayer and addPanel without being recorded.
 */
#include "core/pop/UIManager.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/BarrageManager.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainEvents.h"
#include "core/pop/MainUI.h"
#include "core/pop/WindowServices.h"
#include "core/scene/Services.h"
#include "core/system/EventManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/autoconfig.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "engine/ui/Image.h"

namespace {

struct Running {
    std::string module;
    Weak<UIer> window;
};
std::vector<Running> running;  // in the order of their opening

// Opened without the dimmed background.
constexpr int kBright[] = {38, 73, 16, 186, 187, 239, 240, 432, 383, 194, 380, 469, 472, 473, 335, 478, 495, 403, 499, 500, 556, 585};
constexpr int kChat = 16, kWelcome = 7000;
// Left open when all windows close: the chat, feature unlocks, death and revival, friends, and their like.
constexpr int kLasting[] = {16, 325, 475, 497, 447, 448, 460, 466, 507};

// Points into the vector, so the result is void once running changes.
Running* entry(std::string_view module) {
    const auto found = std::ranges::find(running, module, &Running::module);
    return found == running.end() ? nullptr : &*found;
}

void forget(std::string_view module) {
    std::erase_if(running, [&](const Running& r) { return r.module == module; });
}

void releaseUILayer() {
    std::erase_if(running, [](const Running& r) { return !r.window; });
}

Node* layer() { return GetMainUI() ? &GetMainUI()->getParentNode() : Stage::scene(); }  // that the windows lie on

Node* addCentred(Node& parent, std::unique_ptr<Node> node, int z) {
    Node* added = parent.add(std::move(node), z);
    if (!added->binding()) added->bind({});
    return added;
}

bool lasts(std::string_view module) {
    return std::ranges::any_of(kLasting, [&](int uiId) { return UIManager::moduleOf(uiId) == module; });
}

}  // namespace

std::string UIManager::moduleOf(int uiId) { return GameConfig::UiMap(uiId); }
bool UIManager::isNumberOfWindow(int uiId) { return !moduleOf(uiId).empty(); }

UIer* UIManager::loadUILayer(int uiId, const Args& args) {
    const std::string module = moduleOf(uiId);
    if (module.empty()) {
        Logger::debug("打开UI参数无效", uiId, "#");
        return nullptr;
    }
    if (!GuideManager::canShowUILayer(uiId)) return nullptr;
    Logger::debug("OpenLayer:", module);
    // An existing chat panel slides in; without one it is made below like other windows.
    if (uiId == kChat && ChatPanel::get()) {
        showChatUI(true, args.get<int>(0, args.tag().first()));
        return dynamic_cast<UIer*>(ChatPanel::get());
    }
    MainUI* main = GetMainUI();
    if (!main) {
        Logger::error("no main screen to open a window over:", module);
        return nullptr;
    }
    if (!UIer::isDefined(module)) {  // that only a newer build has
        Logger::warn("there is no window module", module);
        Message::showMsg(Language::get("newfunc", 1));
        return nullptr;
    }
    if (getRunningUILayer(module)) closeRunningUILayer(module);  // made anew, never used again

    auto made = UIer::create(module, args);
    if (!made) {
        Logger::error("没有加载到:" + module + "，或者该UI没有返回obj");
        return nullptr;
    }
    const Weak<UIer> window = made.get();
    if (std::ranges::find(kBright, uiId) == std::end(kBright)) window->addAlertBackground();
    if (!window->binding() && window->position() == Vec2{}) window->bind({});  // in the middle, where it has no place of its own
    if (window->layerType() != UIer::LT_DIALOG) mainUiVisible(false);
    // canShowMainUI counts the normal kinds, so a window without a kind must get one, or closing
    // another would bring the main screen back beneath it.
    if (window->layerType() == UIer::LT_NONE) window->setLayerType(UIer::LT_NORMAL);
    // Recorded before it is added, so that whatever runs on adding already finds it by name.
    setRunningUILayer(module, *window);
    main->addNode(std::move(made), GameConfig::UILevel::UI_POP);

    if (auto* unlocks = UnlockService::get()) unlocks->checkNewFuncByName(module);
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GameConfig::GuideTriggerType::FirstOpenUI, uiId);
    if (auto* tips = QuickTipService::get()) tips->checkOpenUI(uiId);
    return window.get();  // any of these may have closed it
}

bool UIManager::closeRunningUILayer(std::string_view name) {
    const std::string module(name);  // it may be the window's own
    // Asked while the window is still listed; canShowMainUI leaves it out by its layerName. This
    // happens even if nothing is found to close.
    if (module != "GmLayer" && canShowMainUI(module)) mainUiVisible(true);
    Running* found = entry(module);
    if (!found || !found->window) return false;
    // Copied, since forget erases the entry that found points to. Erasing precedes the removal, so
    // nothing run by the latter can look the window up any more.
    const Weak<UIer> window = found->window;
    forget(module);
    window->removeFromParent();
    if (MainUI* main = GetMainUI()) main->cleanGrayPannel();
    if (auto* unlocks = UnlockService::get()) unlocks->checkNewFunction();
    return true;
}

void UIManager::closeAllRunningUILayer(std::string_view except) {
    Logger::debug("UIManager.closeAllRunningUILayer关闭所有打开的UI，除了：", except, "#");
    const std::string kept(except);
    // A copy is walked, because closing a window alters running.
    for (const Running& one : std::vector(running)) {
        if (!one.window || one.window->host() || one.module == kept || lasts(one.module)) continue;  // pages go with their window
        one.window->removeUI(false);
        if (!one.window || !one.window->isAlive()) forget(one.module);  // it may refuse
    }
    if (MainUI* main = GetMainUI()) {
        if (main->initMainUI) main->cleanGrayPannel();
        if (auto* dialog = main->child<UIer>("SysDialogNewBox")) dialog->removeUI(false);
    }
    BarrageManager::clearAllBarrage();
}

UIer* UIManager::getRunningUILayer(std::string_view module) {
    releaseUILayer();
    const Running* found = entry(module);
    return found ? found->window.get() : nullptr;
}

std::vector<std::pair<std::string, UIer*>> UIManager::getAllRunningUILayer() {
    releaseUILayer();
    std::vector<std::pair<std::string, UIer*>> all;
    for (const Running& one : running) all.emplace_back(one.module, one.window.get());
    return all;
}

void UIManager::setRunningUILayer(std::string_view module, UIer& window) {
    // Forgetting first keeps a module listed once; a window set again moves to the end.
    forget(module);
    running.push_back({std::string(module), &window});
}

bool UIManager::isMainUI() {
    releaseUILayer();
    return !running.empty();
}

bool UIManager::canShowMainUI(std::string_view module) {
    // module is the window about to go; another live window of a normal kind keeps the main screen
    // hidden, dialogs do not.
    return std::ranges::none_of(running, [&](const Running& one) {
        if (!one.window) return false;
        const UIer::Kind kind = one.window->layerType();
        return one.window->layerName() != module && (kind == UIer::LT_NORMAL || kind == UIer::LT_NORMAL_WITH_CHILD);
    });
}

void UIManager::mainUiVisible(bool visible) {
    if (MainUI* main = GetMainUI()) main->setScreenVisible(visible);
}

Node* UIManager::addTipLayer(std::unique_ptr<Node> node, int uiLevel) {
    Node* parent = layer();
    return node && parent ? addCentred(*parent, std::move(node), uiLevel) : nullptr;
}

Node* UIManager::addPanel(UIer& opener, std::unique_ptr<UIer> panel) {
    // Climbs until the parent is the layer itself, which gives the whole window even when a page
    // or panel inside it opens.
    Node* window = &opener;
    while (window->parent() && window->parent() != layer()) window = window->parent();
    return panel ? addCentred(*window, std::move(panel), GameConfig::UILevel::TIPS) : nullptr;
}

void UIManager::showChatUI(bool visible, int channel) {
    if (ChatPanel* panel = ChatPanel::get()) return panel->slide(visible, channel);
    auto made = UIer::create(moduleOf(kChat));
    // A panel made without a main screen is dropped here.
    if (!made || !GetMainUI()) return;
    GetMainUI()->addNode(std::move(made), GameConfig::UILevel::UI_POP);
    constexpr int kWelcomeKind = 12;
    // Reached just by the call that makes the panel, so the welcome line is not repeated on later
    // slides.
    EventManager::dispatch(
        EVENT_CHAT_SYSTEM, SystemLine{{kWelcomeKind}, fill(GetConfig("msg")[kWelcome]["text"].text(), autoconfig::GAME_NAME)});
    // The second call relies on ChatPanel::get now finding the panel; it would make another
    // otherwise.
    if (visible) showChatUI(true, channel);
}

void UIManager::bgBlurEffect(Node& parent) {
    // A picture of a quarter the size, each of its points the mean of a wider neighbourhood.
    constexpr int part = 4, reach = 10;
    // Taken before the picture is added, so that it is not part of its own blur.
    const Bitmap screen = Stage::snapshot();
    Bitmap small(std::max(screen.width / part, 1), std::max(screen.height / part, 1));
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            // Point 100 averages columns 390 to 409 in steps of two: 10 samples, and 100 with the
            // rows. At the edge the range is cut, so point 0 has columns 0 to 9 and 5 samples.
            const int left = std::max(x * part - reach, 0), right = std::min(x * part + reach, screen.width);
            const int top = std::max(y * part - reach, 0), bottom = std::min(y * part + reach, screen.height);
            int r = 0, g = 0, b = 0, count = 0;
            for (int down = top; down < bottom; down += 2)
                for (int across = left; across < right; across += 2, ++count) {
                    const Color& c = screen.at(across, down);
                    r += c.r, g += c.g, b += c.b;
                }
            // The ranges hold at least one pixel on a non-empty screen, so count is above 0;
            // dividing by it rather than by a fixed 100 keeps the edges from turning dark.
            small.at(x, y) = {static_cast<uint8_t>(r / count), static_cast<uint8_t>(g / count), static_cast<uint8_t>(b / count), 255};
        }
    auto* picture = parent.add(std::make_unique<Image>("", Stage::size()), -1);
    picture->setPicture(Pictures::add(small));
    // The stage's centre is converted, as parent may lie elsewhere on the screen.
    picture->setPosition(parent.fromScreen(Stage::center()));
}
