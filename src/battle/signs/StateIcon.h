#pragma once

#include <vector>

#include "battle/data/StateKind.h"
#include "battle/signs/Pulse.h"
#include "engine/Node.h"

class RZSSPlayer;

namespace engine {
class AtlasLabel;
class Sprite;
}  // namespace engine

namespace Quest {

struct AbnormalState;
struct SignFile;

// The icon of a state: it comes, stays with its marks and the turns that are left, and shows what
// skills do to the state. It takes up the requests that rules leave in the state for it.
class StateIcon {
public:
    // Seen from the icon's middle.
    struct Form {
        engine::Point number;
        engine::Rect touched;
        // In place of the state's own animations.
        const char* file = "";
        // It was there before: it doesn't come anew.
        bool isBack = false;
        // Where it shows what skills do to the state.
        engine::Point shots = {};
    };
    StateIcon(engine::Node& parent, const AbnormalState& state, const Form& form);
    ~StateIcon();
    StateIcon(const StateIcon&) = delete;
    StateIcon& operator=(const StateIcon&) = delete;

    StateKind kind() const { return m_kind; }
    // What a finger touches.
    engine::Node& node() const { return *m_node; }
    void setPosition(const engine::Point& place) {
        m_node->setPosition(place + m_form.touched.origin());
    }
    void setVisible(bool isVisible) { m_node->setVisible(isVisible); }
    // It is smaller, in a frame that it shares with others of its kind.
    void setCrowded(bool isCrowded);
    // Once a tick.
    void update(AbnormalState& state);

private:
    struct Shot {
        RZSSPlayer* player;
        // Nothing else of the icon is seen meanwhile.
        bool hidesIcon;
    };
    struct Mark {
        RZSSPlayer* player;
        bool repeats;
    };
    RZSSPlayer* add(const SignFile& sign, int depth);
    void build(const AbnormalState& state);
    void buildMarks(const AbnormalState& state);
    void removeMarks();
    float besideMarks() const;
    void placeNumber();
    void takeRequests(AbnormalState& state);
    void play(const SignFile& sign, int depth, bool hidesIcon = false, float toTheLeft = 0);
    void showNumber(const AbnormalState& state);
    void moveOn(const AbnormalState& state);

    StateKind m_kind;
    Form m_form;
    engine::Ref<engine::Node> m_node;
    // All but what plays once and the number. Both are children.
    engine::Node* m_icon;
    engine::Node* m_numberNode;
    // What is special about the state; they come with the number.
    engine::Node* m_signs = nullptr;
    engine::AtlasLabel* m_number = nullptr;
    // Null while it stands alone.
    engine::Sprite* m_frame = nullptr;
    int m_shownNumber = -1;
    Pulse m_pulse{14, 5, 0.1f};

    RZSSPlayer* m_coming = nullptr;
    RZSSPlayer* m_staying = nullptr;
    std::vector<Mark> m_marks;
    std::vector<Shot> m_shots;
    // The subjectOf() for which the icon was made; with another one it is made anew.
    size_t m_subject = 0;
    size_t m_step = 0;
    int m_stepTicks = 0;
    bool m_wasLowered = false;
    // It was raised before there was an icon for it.
    bool m_comesStronger;
};

}  // namespace Quest
