#pragma once

#include <set>

#include "engine/controls/EditBox.h"
#include "ui/character/CharacterIconValue.h"
#include "ui/character/CharacterListing.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/SortFilterPlace.h"

class CharacterBoxPager;
class CharacterGrid;
class FilterFlag;
class RZCharacterIconSprite;
class RZNormalScene;

// For what the icons of a list glow.
enum class BoxLight { Usual, Nobody, Event, Arena, EventAndArena, Trail };

// What a screen says to the list from which the player picks somebody. The rest is the same
// everywhere.
struct BoxUse {
    // The list whose order and filters are kept.
    ListConditionModel::LIST_TYPE list = ListConditionModel::CHARACTER;
    // A short one leaves room for a frame below it.
    bool isTall = true;
    // Empty room below the last row.
    float freeBelow = 0;
    BoxLight light = BoxLight::Usual;
    // Types and styles always, not only while the player filters by them.
    bool showsKinds = false;
    SortContext context = {};
    // The popup's buttons; empty for the usual ones.
    std::vector<int> orders = {};
    // Changes the kept condition for this visit.
    std::function<void(SortFilterCondition& condition)> adjust = {};

    // A list of the screen's own, such as one with open stacks, in place of all that the player
    // has. Asked whenever the list is made anew.
    std::function<LiteCharacterList()> characters = {};
    // Its materials come first, under a bar; "guide" is the bar's button, which leads to more.
    std::shared_ptr<const ReinforceContext> growth = {};
    std::function<void()> guide = {};

    // For icons of another kind than usual.
    RZCharacterIconSprite* (*createIcon)(const CharacterListing::Record& character) = nullptr;
    // Marks an icon that is filled, beside "new", favourite and the light. Called again by
    // CharacterBoxLayer::refreshIcons().
    std::function<void(RZCharacterIconSprite& icon)> look = {};
    // Kinds of characters that stand in the crew already, and that would do well there.
    std::set<int> inCrew = {};
    std::set<int> recommended = {};
    // And those that have to rest after a fight; of a versus character both forms.
    std::set<int> fought = {};

    std::function<void(const CharacterListing::Record& character)> tap = {};
    // On others a tap does nothing, silently.
    std::function<bool(const CharacterDataLite& character)> canTap = {};
    // For a place that can be emptied: an icon without anybody stands first.
    std::function<void()> empty = {};
    // The close look at whom the finger rests on; the list puts the character in.
    CharacterVisit visit = CharacterVisit::picker();
    // Called in place of the close look.
    std::function<void(const CharacterListing::Record& character)> hold = {};
    std::function<void()> scrolled = {};
    // Called when the popup for order and filters opens or closes.
    std::function<void(bool isOpen)> menu = {};
};
// For BoxUse::menu: slides a frame below a short list away and back. The frame may come later.
std::function<void(bool isOpen)> slidingAway(engine::Node*& frame);

// The list of characters that all pickers show: in pages, sorted, filtered and searched by the
// player, and opened again where it stood.
//
//     m_box = CharacterBoxLayer::addTo(*this, {.tap = [this](const auto& character) { … }});
class CharacterBoxLayer : public engine::Layer, public engine::EditBoxDelegate {
public:
    // On the screen's base layer. Its characters come once all are loaded.
    static CharacterBoxLayer* addTo(RZNormalScene& screen, BoxUse use);
    CharacterBoxLayer();
    ~CharacterBoxLayer() override;
    bool init(RZNormalScene& screen, BoxUse use);
    using Layer::init;

    // Makes the list anew, at the same condition, page and height, as after another screen.
    void refresh();
    // The same when there are more characters in the midst: what stands above stays where it is.
    void refreshBelow();
    // Changes only how the icons look, as after another choice.
    void refreshIcons();
    // Marks who stands in the crew, would do well there or has to rest. The list does so by itself,
    // but not for a form in a popup.
    void markForBoard(RZCharacterIconSprite& icon) const;
    // For a balloon over somebody; null while he is out of sight.
    RZCharacterIconSprite* findIcon(const CharacterDataLite& character) const;

    // For the screen's way back: closes what is open here. False when the screen may leave.
    bool goBack();

    const CharacterListing& getListing() const { return *m_listing; }

    void update(float dt) override;
    void editBoxReturn(engine::EditBox* field) override;

private:
    void loaded();
    void showFromTop();
    void showFound(float) { showFromTop(); }
    void showPage();
    void addNotice();
    void showCount();
    engine::Rect getArea() const;

    void fill(RZCharacterIconSprite& icon) const;
    bool hasFought(const CharacterDataLite& character) const;
    bool isFooterOpen() const;
    void tap(const CharacterListing::Record& character);
    void hold(const CharacterListing::Record& character);
    void look(const CharacterDataLite& character);
    void chooseForm(const CharacterListing::Record& character);

    void addSortButton();
    void openPopup();
    void closePopup();
    void search(const std::string& name);

    RZNormalScene* m_screen = nullptr;
    BoxUse m_use;
    std::unique_ptr<CharacterListing> m_listing;
    std::shared_ptr<const ArenaRules> m_rules;  // of its order
    size_t m_page = 0;
    float m_height = 1;
    bool m_hasSeenFilters = false;
    SortFilterPlace m_popupPlace;
    bool m_isCountHidden = false;
    engine::Point m_countPlace;
    // Children, most of which come and go.
    CharacterBoxPager* m_pager = nullptr;
    CharacterGrid* m_grid = nullptr;
    engine::Node* m_notice = nullptr;
    engine::Node* m_loading = nullptr;
    engine::Node* m_popup = nullptr;
    engine::Node* m_count = nullptr;
    engine::Node* m_sortLabel = nullptr;
    FilterFlag* m_filterFlag = nullptr;
};
