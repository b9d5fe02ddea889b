// UI id 478: what a spirit stone is, and what can be done with it. Args: the stone, the slot that it is worn in, and whether it is only shown.
#include "controls/AttrLines.h"
#include "controls/SpiritIcon.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/MentalController.h"
#include "engine/base/Format.h"

// Draws one spirit stone from its config rows and offers the deeds that fit its state. The
// constructor fills the head, the text list and the button column once; no event redraws them, so
// the window shows the stone as it was handed over. A touched button goes through run, which opens
// the level window or sends a request and then closes this one. Wearing and decomposing may first
// put a question, whose callback sends the request later.
class ItemTipsSpirit final : public UIer {
public:
    explicit ItemTipsSpirit(const Args& args) : UIer("DaoJuTiShiKuang.ShenShiDaoJu"), spirit_(args.get<Spirit>()), slot_(args.get<int>(1)) {
        setDialog(0);
        showHead();
        showContent();
        showButtons(args.get<bool>(2, false));
    }

private:
    static constexpr int kLevelUp = 480, kAskWorse = 30801, kAskPair = 30802, kAskSingle = 30803;
    // TakeOff is 5, Wear 6 and Decompose 7. A change of order here also changes the texts on the
    // buttons.
    enum Deed { Rise = 4, TakeOff, Wear, Decompose };  // the number of its caption

    void showHead() {
        const bool isCrystal = spirit_.type() == SpiritConfig::Crystal;
        showSpiritName(getControl<Label>("Text_Title"), row_);
        getControl<Image>("Image_Title_Bg").setPicture("UIImages/" + GameConfig::ColorMap::image(spirit_.qlty()), true);
        setText("Text_DengJi", fill(Language::get("spirit", 1), spirit_.lev()));
        setText("Text_LeiXing", fill(Language::get("spirit", 19), kind_["type_name"].text()));
        // A crystal shows neither level nor type, but the label Text_BuKePeiDai in their place.
        for (const char* line : {"Text_DengJi", "Text_LeiXing"}) getControl(line).setVisible(!isCrystal);
        getControl("Text_BuKePeiDai").setVisible(isCrystal);
        SpiritIcon::in(getControl("Image_Box_Bg"), spirit_.index);
    }

    void showContent() {
        constexpr float kAround = 196;  // the head, and the edge below
        auto& list = getControl<ListView>("ListView_Zhong");
        const auto push = [&](const std::string& text, int size, Color color) {
            auto line = std::make_unique<RichText>(text, size, color);
            line->setWidth(318);
            list.push(std::move(line));
        };
        const std::vector<AttrLines::Line> attrs = AttrLines::of(SpiritConfig::getAttrs(row_));
        if (!attrs.empty()) push(fill(Language::get("spirit", 2), kind_["type_name"].text()), 22, GameConfig::YEYYLOW);
        for (const AttrLines::Line& attr : attrs) push(fmt::format("{}：+{}", attr.name, attr.value), 20, GameConfig::WHITE);
        if (!attrs.empty()) list.push(takeRow("Panel_Attr"));
        push(Language::get("spirit", 3), 22, GameConfig::YEYYLOW);
        auto essence = takeRow("Panel_Hang");
        setText(*essence, "Text", row_["exp"].toText());
        list.push(std::move(essence));
        push(kind_["desc"].text(), 20, GameConfig::YEYYLOW);
        float height = kAround;
        for (const Node* line : list.items()) height += line->size().height + list.margin();
        setHeight(height);
    }

    // --- What can be done

    void showButtons(bool isShownOnly) {
        std::vector<Deed> deeds;
        if (isShownOnly) deeds = {};
        else if (MentalController::getInstance().isEquiped(spirit_.id)) deeds = {Rise, TakeOff};
        else if (spirit_.type() == SpiritConfig::Crystal) deeds = {Decompose};
        else deeds = {Wear, Decompose};
        const auto sample = takeRow("Panel_Button");
        Node& column = getControl("Panel_You");
        column.setVisible(!deeds.empty());
        // Two deeds with a sample row 60 high make the column 2 * 60 + 20 = 140 high.
        column.setHeight(sample->size().height * static_cast<float>(deeds.size()) + 20);
        getControl<ListView>("ListView_Button").fill(*sample, deeds, [this](Node& row, Deed deed) {
            // Text 27 replaces text 7 when the stone's type and quality rest on exactly two base
            // cells.
            const bool isSplit = deed == Decompose && SpiritConfig::getBaseCellByType(spirit_.type(), spirit_.qlty()).size() == 2;
            setText(row, "Text_MuBan", Language::get("spirit", isSplit ? 27 : deed));
            Node& button = getControl(row, "Button_MuBan");
            GM::updateRedPoint(&button, deed == Rise && MentalController::canRise(spirit_));
            setControlTouch(button, [this, deed] { run(deed); });
        });
    }

    // Each deed ends by closing the window, except a decompose that returned false, which leaves
    // it open.
    void run(Deed deed) {
        MentalController& spirits = MentalController::getInstance();
        if (deed == Rise) UIManager::loadUILayer(kLevelUp, spirit_, slot_);
        if (deed == TakeOff) spirits.c12333(slot_);
        if (deed == Wear) {
            // The id is copied and the controller fetched anew, because the question may be
            // answered after close() has ended this window. Capturing this would tie the callback
            // to a window that is gone.
            const auto wear = [id = spirit_.id] { MentalController::getInstance().c12332(id); };
            if (spirits.isBatterByType(spirit_.type(), spirit_.qlty())) wear();
            else SysDialogNewBox::show({.msgId = kAskWorse, .params = {kind_["type_name"].text()}, .callback = wear});
        }
        if (deed == Decompose && !decompose()) return;
        close();
    }

    // What was composed falls back into its parts, and is asked about before.
    bool decompose() {
        const auto send = [id = spirit_.id] { MentalController::getInstance().c12335({id}); };
        const Value& cell = SpiritConfig::getCellByType(spirit_.type(), spirit_.qlty());
        // Without an entry in getCellByType there are no parts to ask about, so the request goes
        // out at once.
        if (cell.empty()) return send(), true;
        const Value& recipe = SpiritConfig::getBaseCompose(spirit_.type(), spirit_.qlty());
        if (!recipe) return Message::showMsg("错误的双属性神识，无法拆解"), false;
        constexpr int kRefining = 29, kPieces = 30;
        const auto colorOf = [](int quality) { return "#" + GameConfig::ColorMap::itemEx(quality); };
        // The dialog takes its params by position: colour and name of the stone, colour and name
        // of each part, two prices, then the experience. A recipe with two parts gives 2 + 4 + 2 +
        // 1 = 9 of them.
        std::vector<std::string> params{colorOf(spirit_.qlty()), recipe["minor_name"].text()};
        for (const Value& part : recipe["cost_spirits"].items()) {
            params.push_back(colorOf(part.at(1).toInt()));
            params.push_back(SpiritConfig::getNextLvCnf(part.at(0).toInt(), part.at(1).toInt(), 1)["name"].text());
        }
        const Value& price = recipe["cost_assets"];
        // Both prices are filled in even though one currency is read, so the positions hold. A
        // price of [30, 5] gives "0" and then "5".
        for (const int currency : {kRefining, kPieces}) params.push_back(price.at(0).toInt() == currency ? price.at(1).toText() : "0");
        params.push_back(std::to_string(SpiritConfig::getCanAddExp(spirit_.type(), spirit_.qlty(), spirit_.lev())));
        SysDialogNewBox::show({.msgId = cell.size() == 1 ? kAskSingle : kAskPair, .params = params, .callback = send});
        return true;
    }

    const Spirit spirit_;
    const int slot_;  // 0: none
    // Both are read from spirit_ while the members are initialised, so spirit_ has to stay
    // declared above them.
    const Value row_ = spirit_.conf(), kind_ = spirit_.kind();
};

WINDOW("rolenew.ItemTipsSpirit", ItemTipsSpirit)
