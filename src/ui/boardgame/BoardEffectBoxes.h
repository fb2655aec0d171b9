#pragma once

#include <array>
#include <vector>

#include "engine/Layer.h"
#include "ui/animation/RZSSPlayer.h"

// What spots of the board have put upon the crew: a buff, a debuff, and two effects that come with
// the intruder. A finger on a box shows what each does.
class BoardEffectBoxes : public engine::Layer {
public:
    // On the board each box has its place. Elsewhere the intruder's take turns with the others, on
    // two places that are counted from the layer's own.
    enum class Form { Board, TakingTurns };
    static BoardEffectBoxes* create(Form form);
    bool init(Form form);
    using Layer::init;

    // Where the description opens, and which of its edges stands there: 1 for the upper one.
    void setDescriptionPlace(const engine::Point& place, float edge);
    // Called after an effect has come into force or ended.
    void refresh();
    void setTappable(bool isTappable);

    // Pictures that an effect's animations show in place of their own.
    static RZSSTextureChangeData pictures(bool isBuff, int status, const std::vector<int>& types,
                                          int duration = 0);

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;

private:
    static constexpr size_t kBoxes = 4;

    bool isOnBox(engine::Touch* touch) const;
    void open();
    void close();

    Form m_form = Form::Board;
    engine::Point m_descriptionPlace;
    float m_descriptionEdge = 1;
    float m_elapsed = 0;
    bool m_isTappable = true;
    // Children.
    std::array<engine::Node*, kBoxes> m_boxes{};
    engine::Node* m_description = nullptr;
};
