// What a recipe takes, line by line. Any touch closes it.
#include "core/pop/UIer.h"

// Shows the lines it is given as one text and fits its height to them.
class ComposeTips final : public UIer {
public:
    explicit ComposeTips(const Args& args) : UIer("LianLuXiTong.HeChengTiShi") {
        setDialog(0);
        setControlTouch(layout(), &ComposeTips::close);
        std::string markup;
        // The first line gets no break before it: "a" and "b" become "a<br/>b".
        for (const std::string& line : args.get<std::vector<std::string>>()) markup += (markup.empty() ? "" : "<br/>") + line;
        constexpr float kBorders = 52;
        auto& text = getControl<RichText>("Text_TiShi");
        text.setText(markup);
        // Measured only after setText, as the height follows the text.
        setHeight(text.size().height + kBorders);
    }
};

WINDOW("furnace.ComposeTips", ComposeTips)
