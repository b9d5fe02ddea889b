// What is to be done for a turn: its stages, what each asks for and gives, and the next step.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "controls/Tabber.h"
#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "engine/node/Action.h"
#include "gui/career/CareerLook.h"
#include "transfer.pb.h"

// Lists the stages of one turn as tabs, details the focused one below them and offers a single
// button for the next step. The turn comes from the first argument, while the progress is read
// from the role and from TransferController at every redraw and is not kept here. Career and role
// events run show(), which marks the stages, focuses the current one and ends in showStep().
// Requests from the step button pass through ask_, which the server messages release again.
class TransferTarget final : public UIer {
public:
    explicit TransferTarget(const Args& args)
        : UIer("ZhuanZhiXiTong.MuBiao"), turn_(args.get<int>(0, 1)), row_(TransferController::getTransferDataBTurn(turn_)) {
        // Stages are numbered from 1 in the layout, and the first missing panel ends the loop. The
        // glow turns on every stage from the start; show() just decides where it is seen.
        for (int n = 1; Node* stage = find(fmt::format("Panel_JieDuan{}", n)); ++n) {
            stages_.push_back(stage);
            tabs_.addBtn(*stage);
            setText(*stage, "Text_Title", stageRow(n)["gradeTitle"].text());
            getControl(*stage, "Image_Guang").run(Act::forever(Act::rotateBy(10, 360)));
        }
        showPrice(getControl("Price"), "gold", TransferController::getOneCompletedGold());
        setControlTouch("Button_YiJian", &TransferTarget::finishAll);
        const Refresh refresh(*this, [this] { show(); });
        on(EVENT_NETWORK_CAREER, refresh);
        on([this](const msg::s10660&) { ask_.answered(); });
        on([this](const msg::s10659&) { ask_.answered(); });  // the next stage
        on(EVENT_ROLE_CAREER_NAME_CHANGE, refresh);
        on(EVENT_ROLE_BASE_CHANGE, refresh);
        show();
    }

private:
    // Stages count from 1 and the table's list from 0, so stage 1 is entry 0. A stage of 0 must
    // not be passed, as the index would wrap round to a huge number.
    const Value& stageRow(int stage) const { return row_["list"].at(static_cast<size_t>(stage) - 1); }
    bool isOver() const { return role_.career_sub >= turn_; }
    // For turn 3 this needs career_sub 2 and a turn that has begun. With career_sub 3 isOver()
    // holds instead.
    bool isCurrent() const { return role_.career_sub == turn_ - 1 && transfer_.isTransfer; }

    void show() {
        // One number places the role among the stages. With 4 stages, a finished turn gives 5, so
        // each stage lies before it and is ticked; a turn not yet begun gives 0, so each lies
        // after it and is grey.
        const int last = static_cast<int>(stages_.size()), current = isOver() ? last + 1 : isCurrent() ? transfer_.grade : 0;
        for (int n = 1; n <= last; ++n) {
            Node& stage = *stages_[static_cast<size_t>(n) - 1];
            // The current stage is ticked too once its task is done, though the role may still
            // have to hand it in.
            getControl(stage, "Image_Gou").setVisible(n < current || (n == current && transfer_.status == TransferController::Done));
            getControl(stage, "Image_Guang").setVisible(n == current);
            getControl<Image>(stage, "Image_Icon").setGrey(n > current);
        }
        // Brings the two outer values back to a real tab: of 4 stages, 5 becomes index 3 and 0
        // becomes index 0. The layout needs at least one stage, since clamp is undefined when its
        // upper bound is below 1.
        tabs_.focusOn(std::clamp(current, 1, last) - 1);
        showStep();
    }

    // Called by tabs_ with an index from 0, hence the added 1 for stageRow().
    void showStage(int index) {
        const Value& stage = stageRow(index + 1);
        setText("Text_JieDuan", stage["gradeName"].text());
        setText("Text_MiaoShu", stage["gradeText"].text());
        // An entry of 0 hides its slot and gets no icon.
        for (size_t i = 0; Node* slot = find(fmt::format("Slot_DaoJu{}", i + 1)); ++i) {
            const int item = stage["gradeItem"].at(i).toInt();
            slot->setVisible(item);
            if (item) ItemIcon::in(*slot, item).setItemTipEx(kCareerWindow);
        }
        std::string attrs;
        for (const AttrLines::Line& line : AttrLines::of(stage["gradeAttr"])) attrs += fmt::format("{}+{}  ", line.name, line.value);
        setText("Text_ShuXing", attrs);
    }

    // The button for what comes next, or why there is none.
    void showStep() {
        // The order of the tests matters, as each relies on those before it having failed: the
        // status and the grade mean something for this turn only once it is known to be the role's
        // current one and begun. A branch sets either state, for a text without a button, or both
        // caption and step. A done stage sends the same Finish request whatever its grade; below
        // maxGrade the caption speaks of the trial, at maxGrade of the turn itself.
        std::string state;
        const char* caption = "";
        std::function<void()> step;
        if (isOver()) state = "已完成此次转职";
        else if (role_.career_sub < turn_ - 1) state = "需先完成上一次转职";
        else if (role_.lev < row_["lev"].toInt()) state = fmt::format("{}级可转职", row_["lev"].toInt());
        else if (!transfer_.isTransfer) caption = "开始转职", step = [this] { transfer_.c10660(TransferController::Begin); };
        else if (transfer_.status == TransferController::Done)
            caption = transfer_.grade < row_["maxGrade"].toInt() ? "完成考验" : "转  职",
            step = [this] { transfer_.c10660(TransferController::Finish); };
        else if (turn_ == TransferController::kMeridianTurn && transfer_.grade == 1)
            state = fmt::format("已打通 {}/{}", transfer_.meridianIds.size(), CareerConfig::getMeridianList().size());
        else caption = "前往考验", step = [this] { go(); };
        setText("Text_ZhuangTai", state);
        getControl("Text_ZhuangTai").setVisible(!step);
        auto& button = getControl<Button>("Button_XingDong");
        button.setVisible(step != nullptr);
        button.setTitle(caption);
        // The step is copied into the handler, which is replaced at each redraw so that it matches
        // the caption.
        setControlTouch(button, [this, step] { ask_(step); });  // the second of two taps would be for the next step
        getControl("Button_YiJian").setVisible(isCurrent() && row_["doneAll"].toInt());
    }

    // Where its quest leads; a stage without one is fought for at once.
    void go() {
        // Read before the windows are closed, because this one may go with them; after that the
        // code uses only the local task and global services.
        const int task = stageRow(transfer_.grade)["gradeStartTask"].toInt();
        UIManager::closeAllRunningUILayer();
        if (Hooks::followTask(task)) return;
        if (auto* battle = AutoBattle::get()) battle->startHangUp(GameConfig::HangUpType::Attack);
    }

    // Asks first, naming the same price as the layout. The callback captures nothing and fetches
    // the controller anew, so it does not depend on this window still being open.
    void finishAll() {
        SysDialogNewBox::show({.msg = fmt::format("确定花费<font color='#5AE2A6'>{}元宝</font>完成此次转职的全部考验吗？",
                                   TransferController::getOneCompletedGold()),
            .type = SysDialogNewBox::YesNo,
            .callback = [] { TransferController::getInstance().c10660(TransferController::FinishAll); }});
    }

    TransferController& transfer_ = TransferController::getInstance();
    const RoleBaseVo& role_ = RoleController::getInstance().roleBaseVo;
    // Must stay above row_, which is looked up with it.
    const int turn_;
    const Value& row_;
    std::vector<Node*> stages_;
    const AskOnce ask_{*this};
    Tabber tabs_{this, &TransferTarget::showStage, true};
};

WINDOW("career.TransferTarget", TransferTarget)
