// The fashions of one type: looks at them on the role, activates them, puts them on and takes them off.
#pragma once

#include <map>

#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/scene/SceneVo.h"

class DrawObject;
struct FashionRow;

class RoleFashionTab final : public UIer {
public:
    enum { FigureTypes = 3, FashionTypes = 5 };  // weapon, cloth and off-hand; then chat bubble and head frame
    static const int FashionType[FashionTypes];  // their codes; here they are counted from 1

    // `item`: a fashion item whose fashion is looked at first; 0 for none.
    explicit RoleFashionTab(int fashionIndex, int item = 0);
    void resetFishionType(int fashionIndex);

private:
    bool showsFigure() const { return fashionIndex_ <= FigureTypes; }
    void initOtherModel();
    void initFashionsByType();
    void chooseFirst();
    void onTouchFashion(int id);
    void updateSelect();
    void updateOtherModel(const FashionRow& fashion);

    void onFashionInfoUpdate();
    void onRoleBagUpdate();
    void updateFashionList();
    void updateFashionAttr();
    void updateLevel();
    void updatePower();
    void updateWorn();
    void updateBtnFashionPutOn();

    void onPutOn();
    void onActive();

    int fashionIndex_, item_, selected_ = 0;
    std::unique_ptr<Node> row_;
    std::map<int, Node*> cells_;  // by fashion
    DrawObject& model_;
    Image& other_;  // a bubble or a head frame
    const AskOnce ask_{*this};  // to activate one
};
