#pragma once

#include <functional>
#include <memory>

#include "ui/character/DetailBoard.h"
#include "ui/widgets/RZTouchStopLayer.h"

// What a character can grow in.
enum class GrowthWay {
    Level,
    TeamSkill,
    SupportSkill,
    PotentialSkill,
    Skill,
    Status,
    ArenaSkill,
    LevelLimitBreak,
    Evolution,
    LimitBreak,
    Coop,
};

// The menu over the screen from which a character is led to his growth. Each button tells whether
// there is something left to gain.
class ReinforceMenuLayer : public RZTouchStopLayer {
public:
    using Record = std::shared_ptr<const CharacterDataDetail>;
    using Chosen = std::function<void(GrowthWay way)>;

    // Goes by itself, also when the player goes back.
    static ReinforceMenuLayer* create(const Record& character, Chosen chosen);
    bool init(const Record& character, Chosen chosen);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    enum class Look { Off, Normal, Most };
    struct Button;
    static const Button kButtons[];

    void addStatus();
    void addButtons();
    void addSkillCampaign(const engine::Point& place);
    void choose(GrowthWay way);
    void close();

    Record m_character;
    Record m_finalForm;
    Chosen m_chosen;
    DetailBoard* m_board = nullptr;  // a child
};
