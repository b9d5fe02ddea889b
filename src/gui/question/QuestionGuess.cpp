// The guessing quiz: everybody votes, may think again once the support is known, and the answer that the fewest have chosen wins.
#include "core/config/QuestionConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/QuestionController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "question.pb.h"

// Runs the quiz from four server messages: the question with its stage, the own score and vote,
// the notices about other players, and the reply to a vote. A tap only sends a request; the mark
// moves in select(), once the server has answered. The constructor hides the panels, registers the
// handlers and only then asks for the current state. A timer rewrites both countdowns every second
// from the stored end times.
class QuestionGuess final : public UIer {
public:
    QuestionGuess() : UIer("DaTiXiTong.XiYouCaiCai") {
        // Collects the buttons by number until one is missing, so the layout decides how many
        // there are. The size is read after each push: the first button stands for answer 1, and
        // the search goes on with Button_daan2.
        for (auto* button = find<Button>("Button_daan1"); button; button = find<Button>(fmt::format("Button_daan{}", answers_.size() + 1))) {
            answers_.push_back(button);
            setControlTouch(*button, [this, answer = static_cast<int>(answers_.size())] { choose(answer); });
        }
        // Nothing is shown until the first question message tells whether a quiz is running.
        for (const char* panel : {"Panel_jieshu", "Panel_shuzhi", "Panel_DaTiQuYu"}) getControl(panel).setVisible(false);
        on(&QuestionGuess::showQuestion);
        on(&QuestionGuess::showNotice);
        on([this](const msg::s12566& d) {
            setText("Text_zhunquelv", fmt::format("{}/{}", d.correct_num(), maxQuesNum_));
            setText("Text_exp", getShortNum(d.exp()));
            setText("Text_coin", getShortNum(d.coin()));
            // Restores the mark of a vote that the server already knows, for instance after the
            // window is opened again.
            select(d.my_answer());
        });
        on([this](const msg::s12568& d) {
            Message::showMsg(d.msg());
            // A refused vote only shows its message. The sequence number keeps a late reply to the
            // former question from marking an answer of the present one.
            if (d.code() && d.seq() == questionIndex_) select(d.answer());
        });
        every(1, [this](double) { showTime(); });
        quiz_.c12565();
        quiz_.c12566();
    }

private:
    // The values are those of the message's type, and they are also added to kStage to find the
    // text, so their order matters.
    enum Stage { None = -1, Vote, Revise, Reveal };
    enum Text { kSaid = 7, kSilent, kThinksAgain, kNumber, kNext, kStage };  // kStage: of the vote, the others follow

    void showQuestion(const msg::s12565& d) {
        const bool isRunning = d.bid();
        getControl("Panel_jieshu").setVisible(!isRunning);
        getControl("Panel_shuzhi").setVisible(isRunning);
        getControl("Panel_DaTiQuYu").setVisible(isRunning);
        getControl<ListView>("ListView_notice").clear();
        questionIndex_ = d.seq();
        // A new vote starts without a choice, while the later stages keep it. This has to precede
        // showAnswer, which draws the mark from it.
        if (d.type() == Vote) selectAnswerId_ = 0;
        const Value& question = QuestionConfig::getQuestion2(d.bid());
        // The same field has two meanings: the start of the next question while none is running,
        // otherwise the end of the present stage.
        if (!isRunning) nextQuestion_ = d.next_stage_ts();
        else if (!question)  // the former one still stands there: nobody shall answer that
            for (Button* button : answers_) button->setTouchable(false);
        else {
            // Stored before the answers are drawn, because showAnswer and showTime read the stage
            // from the member.
            stage_ = d.type();
            stageEnd_ = d.next_stage_ts();
            setText("Text_TiHao", fill(Language::get("question", kNumber), d.seq(), maxQuesNum_));
            setText("Text_TiMu", question["ques"].text());
            for (size_t i = 0; i < answers_.size(); ++i) showAnswer(*answers_[i], static_cast<int>(i) + 1, question["answer"].at(i), d);
        }
        showTime();
        if (question && stage_ == Vote && quiz_.openGuessGm) choose(Random::index(static_cast<int>(question["answer"].size())));
    }

    // Draws one answer for the present stage. A button without a text is hidden, and an answer
    // missing from the rates shows 0%. The support appears after the vote stage, the mark of the
    // winning answer only at the reveal, when touching is switched off as well.
    void showAnswer(Button& button, int number, const Value& text, const msg::s12565& d) {
        button.setVisible(static_cast<bool>(text));
        button.setTouchable(stage_ != Reveal);
        button.setSelected(number == selectAnswerId_);
        setText(button, "Text_xuan", text.text());
        const auto rate = std::ranges::find(d.answer_per_list(), number, &msg::AnswerRate::answer);
        setText(button, "Text_gailv", fmt::format("{}%", rate == d.answer_per_list().end() ? 0 : rate->percent()));
        getControl(button, "Image_zhichi").setVisible(stage_ != Vote);
        getControl(button, "Image_answer").setVisible(stage_ == Reveal && number == d.answer());
    }

    void showTime() {
        // A label is seen only while its time lies ahead: an end at 90 with the clock at 100
        // leaves -10 and hides it.
        const auto show = [this](const char* label, int64_t left, const std::string& text) {
            getControl(label).setVisible(left > 0);
            getControl<RichText>(label).setText(text);
        };
        const int64_t now = GM::getCurServerTime(), next = nextQuestion_ - now, stage = stageEnd_ - now;
        show("Text_shua", next, fill(Language::get("question", kNext), TimeUtils::sec2DayHourOrHourMinOrMinSec(next)));
        // Before the first question the stage is -1 and is raised to 0 to get a valid text, which
        // stays hidden because no end time is set. Later, Revise takes the text kStage + 1.
        show("Text_xinxi", stage, fill(Language::get("question", kStage + std::max(stage_, 0)), stage));
    }

    // Choosing the marked answer again sends nothing.
    void choose(int answer) {
        if (answer != selectAnswerId_) quiz_.c12568(questionIndex_, answer);
    }
    // Buttons count from 1, so 0 matches none of them and clears the mark.
    void select(int answer) {
        selectAnswerId_ = answer;
        for (size_t i = 0; i < answers_.size(); ++i) answers_[i]->setSelected(static_cast<int>(i) + 1 == answer);
    }

    void showNotice(const msg::s12567& d) {
        getControl("Text_5").setVisible(false);
        std::string text = Language::get("question", d.type() ? kThinksAgain : kSilent);
        // Only during the vote does a notice tell who chose what. In later stages a nonzero type
        // gives the general text about thinking again, and type 0 always gives kSilent.
        if (d.type() && stage_ == Vote) {
            // Answers count from 1 and entries from 0, so answer 3 reads entry 2. Without such an
            // entry the notice is dropped.
            const Value& answer = QuestionConfig::getQuestion2(d.bid())["answer"].at(static_cast<size_t>(d.answer()) - 1);
            if (!answer) return;
            // The line is rich text, so a player's name has to be escaped or its characters could
            // be taken for markup.
            text = ::fill(Language::get("question", kSaid), escapeMarkup(d.role_name()), answer.text());
        }
        constexpr size_t kMost = 20;
        auto& list = getControl<ListView>("ListView_notice");
        auto line = std::make_unique<RichText>();
        line->setWidth(list.size().width);
        line->setText(text);
        list.insert(0, std::move(line));
        // New lines go in at the top, so the 21st pushes the oldest to index 20, where it is
        // removed.
        if (list.items().size() > kMost) list.removeItem(kMost);
    }

    QuestionController& quiz_ = QuestionController::getInstance();
    const int maxQuesNum_ = QuestionConfig::getMisc()["publicQuesNum"].toInt();
    std::vector<Button*> answers_;
    int questionIndex_ = 0, stage_ = None, selectAnswerId_ = 0;  // the chosen answer, from 1
    int64_t nextQuestion_ = 0, stageEnd_ = 0;
};

WINDOW("question.QuestionUI", QuestionGuess)
