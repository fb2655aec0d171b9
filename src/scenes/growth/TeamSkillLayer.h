#pragma once

#include <functional>

#include <map>

#include "data/growth/ReinforceContext.h"
#include "data/growth/TeamSkillChoice.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZNormalScene;

// Shows the team skills that a power-up has brought, and has the player choose which of all his a
// character keeps. It can't be closed before he has chosen, and then removes itself.
class TeamSkillLayer : public RZTouchStopLayer {
public:
    using Chosen = std::function<void(const std::vector<TeamSkill>& skills)>;

    static TeamSkillLayer* create(RZNormalScene& screen, const ReinforceContext& context,
                                  Chosen chosen);
    bool init(RZNormalScene& screen, const ReinforceContext& context, Chosen chosen);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void showNew();
    void addNew(size_t index);
    void allAdded();
    void showAll();
    void addPlates();
    // Each plate whose skill has risen lights up, then its slot.
    void lightRisen(const std::vector<int>& skills);
    void showChoice();
    void light(const char* file, const engine::Point& place, float scale = 1,
               std::function<void()> then = {});
    void lightSlot(int skillId);
    bool isOffered(int skillId) const;
    void tap(int skillId);
    void explain(const TeamSkill& skill);
    engine::Node* createChosen() const;
    void confirm();
    void end();

    RZNormalScene* m_screen = nullptr;
    Chosen m_chosen;
    std::shared_ptr<const CharacterDataDetail> m_base;
    std::optional<TeamSkillChoice> m_choice;
    std::vector<TeamSkill> m_offered;
    // What is new is shown; then the choice opens, with the levels from before; then taps count.
    enum class Stage { News, Opening, Choice };
    Stage m_stage = Stage::News;
    // Where each skill's plate stands, and how large it is.
    std::map<int, std::pair<engine::Point, float>> m_plates;
    // Children.
    engine::Node* m_board = nullptr;
    engine::Node* m_slots = nullptr;
};
