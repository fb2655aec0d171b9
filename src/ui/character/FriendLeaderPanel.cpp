/*
 * Builds the layer with a friend's lent character from two branches. A panel takes the texts, the
 * values and the icon from helpers that share nothing but that panel, while the row of skills
 * hangs directly on the layer. The row is left out when the caller doesn't want it or the
 * character can have no skills, and the panel then takes a shifted position. The slide starts last
 * and on the layer, so both branches move as one.
 */
#include "ui/character/FriendLeaderPanel.h"

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterGrowth.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "engine/Layer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/character_box.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/publish_friend.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Layer;
using engine::Node;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
namespace places = rzlayout::publish_friend;
namespace texts = rzresource::character_box;

namespace {

constexpr float kSlot = 26;
constexpr float kRowHeight = 38;

void addTexts(Node* panel, const FriendLeader& leader) {
    std::vector<RZSlideText*> sliding;
    const auto slide = [&](const std::string& text, const rzlayout::Layout& place,
                           bool isPlain = false) {
        auto look = OneLineText::Look::of(place);
        // This overrides whatever Look::of has chosen: the player's name is written plain, the
        // character's names are not.
        look.isPlain = isPlain;
        RZSlideText* line = RZSlideText::create(text, look);
        line->setPosition(place.getPoint());
        line->setAnchorPoint({0.5f, 0.5f});
        line->startInnerScheduler();
        panel->addChild(line);
        sliding.push_back(line);
    };
    const CharacterDataDetail& character = leader.character;
    slide(leader.name, places::FRIEND_NAME, true);
    slide(character.name, places::CHAR_NAME);
    // Without this test a character that has no sub name would show an empty pair of brackets.
    if (!character.subName.empty()) {
        slide("(" + character.subName + ")", places::CHAR_KANA);
    }
    // The lines are brought into step only after all of them exist, which is why they are
    // collected: two, or three with a sub name.
    RZSlideText::syncSequenceFrame(sliding);
    if (!leader.userId.empty()) {
        panel->addChild(RZLabelTTF::createWithLayout("ID:" + leader.userId, places::FRIEND_ID));
    }
    panel->addChild(RZLabelTTF::createWithLayout(formatText(texts::LEVEL.get(), character.level),
                                                 places::CHAR_LV));
}

void addValues(Node* panel, const CharacterDataDetail& character) {
    const PlusValues plus = getPlusValues(character);
    // A further value needs only a further entry here. Mind that the sources name things
    // differently: plus.stamina belongs to health and plus.healing to restoration. The layouts are
    // held by reference, so the table is for use within this function.
    const struct {
        const char* label;
        const rzlayout::Layout& labelPlace;
        int value;
        int plus;
        const rzlayout::Layout& place;
        const rzlayout::Layout& plusPlace;
    } rows[] = {{texts::HEALTH_LABEL.get(), places::LABEL_HEALTH, character.health, plus.stamina,
                 places::CHAR_HEALTH, places::CHAR_HEALTH_PLUS},
                {texts::ATTACK_LABEL.get(), places::LABEL_ATTACK, character.attackDamage,
                 plus.attack, places::CHAR_ATTACK, places::CHAR_ATTACK_PLUS},
                {texts::RESTORATION_LABEL.get(), places::LABEL_REST, character.restoration,
                 plus.healing, places::CHAR_REST, places::CHAR_REST_PLUS}};
    for (const auto& row : rows) {
        panel->addChild(RZLabelTTF::createWithLayout(row.label, row.labelPlace));
        RZNodeAnimator* values = UtilityForCharacter::generateLabelForPlusOnTTF(
            row.value, row.plus, row.place, row.plusPlace);
        values->startAnimation();
        panel->addChild(values);
    }
}

void addIcon(Node* panel, const FriendLeader& leader) {
    const CharacterDataDetail& character = leader.character;
    // The flag alone isn't enough: a character with an immersive picture but no icon file for it
    // falls back to the normal icon.
    const bool isImmersive =
        character.hasImmersiveIllust && !character.immersiveIllustCharacterIconFileName.empty();
    auto* icon =
        isImmersive
            ? UtilityForCharacter::createImmersiveCharacterIconSprite(character, places::CHAR_ICON)
            : UtilityForCharacter::createNormalCharacterIconSprite(character, places::CHAR_ICON);
    // A missing icon isn't an error; the panel is then shown with its texts and values only.
    if (!icon) {
        return;
    }
    icon->addPlusNumber();
    icon->addEffectPencilDeck();
    icon->addVersusIcon();
    if (character.hasChildCharacters) {
        icon->addMultipleCharacterChildIcon(character.characterId, leader.childCharacterIndex);
        icon->selfUpdate();
    }
    panel->addChild(icon);
}

// The skills' icons over their levels, from the left.
class SkillRow {
public:
    // Fills one column: the slot, the frame in it, then the icon over the frame and the number
    // last. An empty iconFile leaves a bare frame, and no level means no number. The pictures are
    // children of the slot, so their positions count from the slot and not from the row.
    void add(const char* frameFile, const std::string& iconFile, std::optional<int> level) {
        Sprite* slot = safeCreateForCCSprite("teamskill_slot_bg_s.png");
        // nextX also moves on to the next column, so it must be called exactly once for each thing
        // put into the row.
        slot->setPosition({nextX(), kRowHeight / 2 - 4});
        m_row->addChild(slot);
        const float middle = slot->getContentSize().width / 2;
        const auto addPicture = [slot, middle](const std::string& file) {
            Sprite* picture = safeCreateForCCSprite(file);
            picture->setScale(0.74f);
            picture->setPosition({middle, 25});
            slot->addChild(picture);
        };
        addPicture(frameFile);
        if (!iconFile.empty()) {
            addPicture(iconFile);
        }
        // The test asks whether there is a level, not whether it is above zero, so a level of 0 is
        // drawn as a number.
        if (Node* number = level ? RZLabelAtlas::create(std::to_string(*level),
                                                        RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S)
                                 : nullptr) {
            number->setAnchorPoint({0.5f, 0.5f});
            number->setPosition({middle, 10});
            slot->addChild(number);
        }
    }
    void addSeparator() {
        Sprite* line = safeCreateForCCSprite("common_potentialskill_icon_line.png");
        line->setPosition({nextX(), kRowHeight / 2});
        m_row->addChild(line);
    }
    Node* finish() {
        // The extra 2 is a margin of 1 at either end, which matches the 1 in nextX: three columns
        // give 3 * 26 + 2 = 80. Call this after the last add, as the width comes from the count.
        m_row->setContentSize({static_cast<float>(m_count) * kSlot + 2, kRowHeight});
        return m_row;
    }

private:
    // Gives the middle of the next column: 14 for the first, then 40, then 66.
    float nextX() { return static_cast<float>(m_count++) * kSlot + kSlot / 2 + 1; }

    Node* m_row = Node::create();
    int m_count = 0;
};

Node* createSkillRow(const CharacterDataDetail& character) {
    SkillRow row;
    const auto& skills = character.optionSkills;
    const int teamSlots = character.getMaxOptionSkillCount();
    for (int i = 0; i < teamSlots; ++i) {
        // The loop runs over the slots and not over the skills: with two skills and five slots the
        // last three show an empty frame without a number.
        const bool isFilled = i < std::ssize(skills);
        row.add("teamskill_iconframe_l.png",
                isFilled ? formatText("teamskill_icon_%03d.png", skills[i].id) : "",
                isFilled ? std::optional(skills[i].plus) : std::nullopt);
    }
    if (character.hasPotentialSkill()) {
        // The line stands between two groups, so it is left out when there are no team slots. It
        // takes up a whole column of its own.
        if (teamSlots > 0) {
            row.addSeparator();
        }
        for (const PotentialSkill& skill : character.potentialSkills) {
            // An id of -1 marks an entry without a skill, which gets no column at all. One with an
            // id but at level 0 keeps its frame and number and lacks just the icon.
            if (skill.id != -1) {
                row.add("potentialskill_iconframe.png",
                        skill.level > 0
                            ? formatText("potentialskill_icon_s_%03d.png",
                                         MstPotentialSkillModel::getPotentialSkillGroupId(skill.id))
                            : "",
                        skill.level);
            }
        }
    }
    Node* node = row.finish();
    // With both groups the row is centred on their common background, whatever its width: around a
    // centre at x = 160 a row 80 wide starts at 120. A row with only one group, potential skills
    // included, starts at the fixed point instead.
    if (teamSlots > 0 && character.hasPotentialSkill()) {
        const engine::Point center = places::TEAM_AND_POTENTIAL_SKILL_BG.getCenterPoint();
        node->setPosition({center.x - node->getContentSize().width / 2, center.y - kRowHeight / 2});
    } else {
        node->setPosition(places::TEAM_SKILL_ONLY_BG.getPoint());
    }
    return node;
}

}  // namespace

Layer* UtilityForFriend::createFriendLeaderCharacterDetailLayer(const FriendLeader& leader,
                                                                bool showsSkills) {
    Layer* layer = Layer::create();
    Node* panel = Node::create();
    layer->addChild(panel);
    addTexts(panel, leader);
    addValues(panel, leader.character);
    addIcon(panel, leader);
    // The same two questions decide in createSkillRow what goes into the row, so a change to one
    // place needs the other.
    if (showsSkills &&
        (leader.character.getMaxOptionSkillCount() > 0 || leader.character.hasPotentialSkill())) {
        layer->addChild(createSkillRow(leader.character));
    } else {
        panel->setPosition({0, -30});
    }
    UIAnimation::slidIn(layer);
    return layer;
}
