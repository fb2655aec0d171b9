/*
 * Declares the page of one party, whose child nodes exist only from build on, so refresh and
 * setMembersVisible must not be called before it.
 */
#pragma once

#include "data/arena/ArenaRules.h"
#include "data/deck/ArenaDecks.h"
#include "resources/HeldResources.h"
#include "scenes/deck/CrewPage.h"

class ArenaMember;
class CrewEditor;
namespace rzlayout {
class Layout;
}

// A party in its editor: three crews that fight one after the other, with one leader.
class ArenaPartyPage : public CrewPage {
public:
    static ArenaPartyPage* create(CrewEditor& editor, size_t party);
    bool init(CrewEditor& editor, size_t party);
    using CrewPage::init;

    void refresh() override;
    void setMembersVisible(bool isVisible) override;

protected:
    void build() override;

private:
    const ArenaDeck& getCrew(size_t crew) const;
    void addSums();
    void addMembers();
    void loadLeader();
    void showLeader();
    void exchangeCrews(size_t first);
    void chooseLeader();

    CrewEditor* m_editor = nullptr;
    size_t m_party = 0;
    ArenaRules m_rules;
    HeldResources m_pictures;  // the leader's
    // 0 for no leader. loadLeader compares it to leave a picture alone that is already wanted.
    int m_leaderId = 0;
    // Length of the fixed front part of m_areas, behind which the members' areas begin.
    size_t m_buttons = 0;
    // Children.
    engine::Node* m_sums = nullptr;
    engine::Node* m_leader = nullptr;
    engine::Node* m_members = nullptr;
};
