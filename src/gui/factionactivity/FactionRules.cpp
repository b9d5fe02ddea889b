// What a guild activity is about, in four pictures. The opener names it:
//
//     UIManager::addPanel(*this, create("factionactivity.FactionRules", Args(std::string("league"))));
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"

// Fills one dialog from the entry of guildRules whose key comes as the first argument, such as
// "dinner", "protect" or "league", so a further activity needs only an entry there and an opener
// that names it.
class FactionRules final : public UIer {
public:
    explicit FactionRules(const Args& args) : UIer("BangPaiXiTong.WanFaJieShao") {
        setDialog();
        const Value& rules = GetConfig("guildRules")[args.get<std::string>()];
        // Entry 0 fills Image_1 and Text_1, and so on. A table with more panels than the layout
        // has pairs would ask for controls that don't exist.
        for (size_t i = 0; i < rules["panels"].size(); ++i) {
            const std::string number = std::to_string(i + 1);
            const Value& panel = rules["panels"].at(i);
            getControl<Image>("Image_" + number).setPicture(panel["picture"].text());
            setText("Text_" + number, panel["text"].text());
        }
        setText("Text_tishi", rules["tip"].text());
        // The picture named Image goes with the tip: an empty tip hides it.
        getControl("Image").setVisible(!rules["tip"].text().empty());
        setControlTouch("Button_know", &FactionRules::close);
    }
};

WINDOW("factionactivity.FactionRules", FactionRules)
