#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Sprite.h"
#include "ui/character/CharacterIconValue.h"

class CharacterDataLite;
namespace rzlayout {
class Layout;
}

// Marks and glows on an icon that need nothing but their pictures.
enum class IconMark {
    New,
    Exclamation,
    NotHad,
    EventOpen,
    EventBeingHeld,
    EventBoost,
    ExchangePoints,
    Evolution,
    SuperEvolution,
    Degeneration,
    SameSkill,
    PotentialSkill,
    TeamSkill,
    SupportSkill,
    SupportBesideTeamSkill,
    BoardGameBoost,
    ArenaBoost,
    BothBoosts,
    Growing,
};

// The square picture of a character, as every list shows it, with the numbers, marks and glows that
// a screen adds. It takes no touches. A list fills the icons that leave it with the characters that
// come.
class RZCharacterIconSprite : public engine::Sprite {
public:
    using Record = std::shared_ptr<const CharacterDataLite>;

    static constexpr engine::Size NORMAL_ICON_SIZE{56, 56};

    // With the placeholder when the picture can't be loaded.
    static RZCharacterIconSprite* create(const std::string& fileName);
    static RZCharacterIconSprite* create(const CharacterDataLite& character);
    // In the illustration that was chosen for it, or in one with certain other characters.
    static RZCharacterIconSprite* createImmersiveCharacterIcon(const CharacterDataLite& character);
    static RZCharacterIconSprite* createImmersiveCharacterIconFromId(
        const CharacterDataLite& character, const std::vector<int64_t>& illustCharacterIds);
    // One of the player's own, as he wants to see him: with several illustrations, in the chosen
    // one.
    static RZCharacterIconSprite* createAsChosen(const CharacterDataLite& character);
    static std::string getFileAsChosen(const CharacterDataLite& character);
    // For long lists: a placeholder until lazyLoad().
    static RZCharacterIconSprite* createNormalSizeWithLazyLoad(const Record& character);
    static RZCharacterIconSprite* createNormalSizeWithLazyLoad(const CharacterDataLite& character);

    RZCharacterIconSprite();
    ~RZCharacterIconSprite() override;

    // Null for an icon made from a file.
    const CharacterDataLite* getCharacter() const { return m_character.get(); }
    // Begins anew with another one, as createNormalSizeWithLazyLoad() does; all marks go.
    void setCharacter(const Record& character);

    // What a list shows beside the picture.
    enum LAZYLOAD_TYPE {
        LAZYLOAD_BOX = 0,      // skills, the effect pencil
        LAZYLOAD_FRIENDS = 1,  // exceeding skills, the pencil's animation
        LAZYLOAD_RANKING = 2,  // only limit breaks, also the next two
        LAZYLOAD_ARENA_RANKING = 3,
        LAZYLOAD_EVENT = 4,
        LAZYLOAD_SELECTION = 5,  // as the box, and limit breaks of the arena
    };
    // Does nothing once it was called, until unload().
    void lazyLoad(LAZYLOAD_TYPE type = LAZYLOAD_BOX);
    // Without fading in: for one that was seen already and is only filled anew.
    void finishLoading();
    void unload();

    // Everything of the icon's own lies below.
    static int getMaxZOrder() { return 32; }

    // ---- the number at the lower edge ----
    // Which events show their bonus there, in lists sorted by it.
    void setBoosts(IconBoosts boosts) { m_boosts = boosts; }
    // With which rules the arena's combat power is told; without any it is the plain one.
    void setRules(std::shared_ptr<const ArenaRules> rules) { m_rules = std::move(rules); }
    // Takes turns with the level. "animate" leaves that to the icon itself.
    void updateDisplayStyle(DISPLAY_STYLE style, bool animate = false);
    void updateDisplayStyleBySortOrder(int sortOrder, bool showTypeIcons = false,
                                       bool showStyleIcon = false, bool animate = false);
    void updateDisplayStyleByFriendSortOrder(int friendSortOrder, bool animate = false);

    // ---- other numbers; without an argument they are the character's ----
    void addPlusNumber();
    void addPlusNumber(int plus);
    void addPlusNumberWithCoop();
    void addPlusNumberWithCoop(int plus, int coop);
    void removePlusNumber();
    void addMultipliedNumber();
    void addMultipliedNumber(int quantity);
    void removeMultipliedNumber();
    void addTeamSkillCount();
    void addTeamSkillCount(int count);
    // "+12", for results that show it beside a picture of their own.
    static engine::Node* createPlusNumberLabel(int plus);
    // "2 / 5" for a chosen number, centred in a size.
    engine::Node* createQuantityLabel(int chosen, const engine::Size& size) const;

    // ---- selection ----
    void blackOutWithPercentage(float part);
    void blackOutCantEvolution() { blackOutWithPercentage(0.45f); }
    // For an icon that glows for an evolution whose materials aren't all there.
    void blackOutSlightly() { blackOutWithPercentage(0.35f); }
    void blackOutNoEvolution();
    bool isBlackOut() const;
    void selected(int number, int quantity = 1);
    void unSelected();
    // The first one of a crew is its captain.
    void selectedDeckCharacter(int number, bool isDimmed);
    void addMultiQuestCoopCaptainIcon(bool isDimmed);
    void addMultiSelectIcon();
    void used();
    void costOver();
    void baseSelected();
    void removeDecorations();

    // ---- marks ----
    void setMark(IconMark mark, bool isShown = true);
    void setFavorite(bool isFavorite);
    // These two marks light up and go out; on an icon with both they take turns.
    void duplicatureText();
    void recommendMark();
    // Without "isForced" only on a versus character.
    void addVersusIcon(bool isForced = false);
    // The neighbours of an icon belong to the same stack.
    void addOverlapArrow(bool isLeft);
    void addOverlapLine();
    void removeOverlapMarks();
    // What the character would bring to an equal one.
    void addSameCharacterBonus(bool raisesSkill, int luck, int levelLimit);

    // ---- skills and growth ----
    void showTypeIcon(bool isShown);
    void showStyleIcon(bool isShown);
    // What the character can exceed to; the first that it has is shown.
    void addCanExceedAttributeIcon();
    void addCanExceedTypeIcon();
    void addCanExceedMultipleIcon();
    void changeVisibleExceedSkillSprite(bool isVisible);
    void addSupportSkillIcon();
    void removeSupportSkillIcon();
    void addEffectPencilIcon();
    void addEffectPencilDeck();
    void addLimitBreakSequenceIcon();
    void addPotentialSkillsLevelMaxFrame();
    void addPiratesLimitBreakIcon();
    // The second picture of a character that consists of several; it takes turns with the first.
    void addMultipleCharacterChildIcon();
    void addMultipleCharacterChildIcon(int characterId, int childIndex);
    void setMultipleCharacterChildIconVisible(bool isVisible);

    // ---- clock: all that pulses and takes turns. Lists move it for all their icons together ----
    void updateAnimation(float dt);
    // From now on the icon moves its clock by itself.
    void selfUpdate();

protected:
    virtual std::string getPictureFile() const;
    virtual IconValue getValue(DISPLAY_STYLE style) const;

private:
    // A pulse that may rest after each time.
    struct Pulse {
        float period = 0;  // 0 for none
        float pause = 0;
        float phase = 0;

        // How bright it is after some time, from 0 to 1.
        double advance(float dt);
    };

    static RZCharacterIconSprite* createFromFile(const std::string& fileName,
                                                 const CharacterDataLite& character);
    void addPlaceholder();
    void loadDone() { m_load = Load::Done; }
    void tick(float dt) { updateAnimation(dt); }
    void tickLabel(float dt);

    // ---- parts, which CharacterIconParts.h lists ----
    engine::Node* getPart(int part) const { return getChildByTag(part); }
    void setPart(int part, engine::Node* node, const engine::Point& position,
                 const engine::Point& anchor = {0.5f, 0.5f});
    // Where the layout has it; these answer false when it is there already.
    bool addPart(int part, const rzlayout::Layout& layout);
    bool addPart(int part, const std::string& fileName, const rzlayout::Layout& place);
    // Over the whole icon.
    bool addCover(int part, const std::string& fileName);
    void removePart(int part) { removeChildByTag(part); }
    void setPartVisible(int part, bool isVisible);
    // From 0 to 1, with all that is on the part.
    void setPartBrightness(int part, double brightness);
    engine::Point getCenter() const;

    void clearSelection();
    void addNumber(int number, int quantity);
    bool hasSelectionMark() const;
    void addTypeIcon(int part, int type, const rzlayout::Layout& place);
    void addStyleIcon();
    void addExceedIcon(const std::string& icon, const std::string& effect,
                       const std::string& cross);

    void updateLabel(float time);
    void updateTopRight();
    void updateGlows(float dt);
    void setRecommendMarkAndDuplicatureTextCycleSetting();
    void updateTexts(float dt);
    void updateChildIcon(float dt);
    void updateExceedIcon(float dt);

    Record m_character;
    enum class Load { None, Running, Done } m_load = Load::None;
    IconBoosts m_boosts = IconBoosts::NONE;
    std::shared_ptr<const ArenaRules> m_rules;
    uint8_t m_pictureOpacity = 255;
    float m_time = 0;
    float m_labelTime = 0;  // of a label that moves by itself
    bool m_isLabelTicking = false;
    float m_exceedTime = 0;
    bool m_isExceedVisible = true;
    Pulse m_glow;
    Pulse m_boost;
    Pulse m_extensionFrame;
    Pulse m_duplicate;
    Pulse m_recommended;
    Pulse m_child;
};
