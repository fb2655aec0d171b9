#pragma once

#include "data/arena/ArenaRules.h"
#include "scenes/arena/ArenaMember.h"
#include "scenes/deck/CrewPage.h"

class CrewEditor;

// A crew of the arena in its editor: five who fight, three in reserve, and how strong they are.
class ArenaCrewPage : public CrewPage {
public:
    static ArenaCrewPage* create(CrewEditor& editor, ArenaKind kind, size_t number);
    bool init(CrewEditor& editor, ArenaKind kind, size_t number);
    using CrewPage::init;

    // What its members tell now: all pages of an editor tell the same.
    static ArenaMember::Figures getFigures() { return s_figures; }

    void refresh() override;
    void setMembersVisible(bool isVisible) override;

protected:
    void build() override;

private:
    void addPicture(const rzlayout::Layout& picture);
    void addSums();
    void changeFigures();

    static ArenaMember::Figures s_figures;

    CrewEditor* m_editor = nullptr;
    ArenaKind m_kind = ArenaKind::Attack;
    size_t m_number = 0;
    ArenaRules m_rules;
    size_t m_buttons = 0;
    // Children.
    engine::Node* m_sums = nullptr;
    engine::Node* m_members = nullptr;
};
