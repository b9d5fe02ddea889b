// The plots that are told in words: chapter cards, which cover the screen, and introductions of maps. Their lines appear one by
// one. A tap shows the rest, the next one closes; so does the time that the table gives them.
#include <sstream>

#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "engine/node/Action.h"

// Shows one row of the plot table, chosen by the first argument. Subclasses add their titles after
// this constructor, when plot_ is already filled.
class StoryText : public UIer {
public:
    StoryText(std::string_view layout, const Args& args) : UIer(layout), plot_(GetConfig("plot")[args.get<int>()]) {
        constexpr double kEach = 1.2, kFades = .8, kLeaves = .5;
        // Without a picture in the table, the layout keeps its own background.
        if (const std::string& picture = action()["plotBg"].text(); !picture.empty())
            getControl<Image>("Image_Bg").setPicture("UIImages/" + picture + ".png");
        const auto line = takeRow<Label>("Text_Hang");
        std::istringstream text(action()["text"].text());
        for (std::string words; std::getline(text, words);) {
            auto* shown = getControl("Column_Wen").add(line->cloneAs<Label>());
            shown->setText(words);
            shown->setOpacity(0);
            // lines_ doesn't contain this line yet, so the first starts at 0 seconds, the second
            // at 1.2 and the third at 2.4. An empty line in the text takes its turn as well.
            shown->run(Act::sequence(Act::delay(kEach * static_cast<double>(lines_.size())), Act::fadeIn(kFades)));
            lines_.push_back(shown);
        }
        getControl("Text_JiXu").setVisible(canSkip());
        setControlTouch(this->layout(), &StoryText::skip);
        // The table can lengthen the time but not cut the lines short. Three lines need 4.8
        // seconds: a time of 3 is raised to that, while 10 stays 10.
        after(std::max(action()["time"].toDouble(), kEach * static_cast<double>(lines_.size() + 1)),
            [this] { run(Act::sequence(Act::fadeOut(kLeaves), Act::call([this] { removeUI(false); }))); });
    }

protected:
    // Reads the first action of the first step; further ones in the table have no effect here.
    const Value& action() const { return plot_["step"].at(0)["action"].at(0); }
    const Value plot_;

private:
    bool canSkip() const { return plot_["step"].at(0)["canSkip"].toBool(); }

    void skip() {
        if (!canSkip()) return;
        // The last line is the last to fade in, so its full opacity of 255 stands for all. The
        // test for no lines comes first, since back() needs an element.
        if (lines_.empty() || lines_.back()->opacity() == 255) return removeUI(false);
        // The actions are stopped first, or a running fade would set the opacity again.
        for (Label* line : lines_) line->stopActions(), line->setOpacity(255);
    }

    std::vector<Label*> lines_;
};

class StoryChapterLayer final : public StoryText {
public:
    explicit StoryChapterLayer(const Args& args) : StoryText("JuQingXiTong.ZhangJie", args) {
        const Value& chapter = ChapterConfig::getChapterInfoByIndex(GameConfig::ChapterType::MainLine, action()["arge"].at(0).toInt());
        setText("Text_Hui", chapter["indexName"].text());
        setText("Text_Ming", chapter["title"].text());
    }
};

class MapIntroduce final : public StoryText {
public:
    explicit MapIntroduce(const Args& args) : StoryText("JuQingXiTong.DiTuJieShao", args) {
        setLayerType(LT_DIALOG);
        // The map comes from the condition that starts the plot, not from its action.
        setText("Text_Ming", MapConfig::getMapById(plot_["condition"]["enter_map"].toInt())["name"].text());
    }
};

WINDOW("story.StoryChapterLayer", StoryChapterLayer)
WINDOW("story.MapIntroduce", MapIntroduce)
