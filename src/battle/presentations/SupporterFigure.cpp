/*
 * Leads a supporter's figure along an animation that is his effect's player: he is a child of it
 * and is put where one of its parts lies. Its marks call helps, goes and the hiding, so they come
 * about while the animation advances. Each tick moves the animation, unless it has to wait for the
 * pause, then his own motions, then his place. The direction in which he leaves chooses the
 * animation, the leading part and where effects appear.
 */
#include "battle/presentations/SupporterFigure.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/passives/SupportSkills.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

// Above the white that covers the field.
constexpr int kFigure = 1;
constexpr int kEffect = 2;

bool leavesToAllies(const Actor& supporter) {
    return supporter.supportSkill.frameOutTo == "ALLY";
}

engine::Point entranceOf(const Actor& member) {
    constexpr float kBeside = 80;
    return {std::trunc(member.transform.x + kBeside), std::trunc(member.transform.y)};
}

// Shines around him as he helps, and goes with him.
class HelpingLight : public Effect {
public:
    HelpingLight(BattleRun& run, SupporterFigure& figure)
        : Effect(run, "quest_support_chara_activate_effect_anim.ssd", figure.place(),
                 FieldDepth::SupporterBack),
          m_figure(&figure) {}

    void tick() override {
        // The figure may be gone before the light is; then the light finishes where it last was.
        if (player() && m_figure) {
            player()->setPosition(m_figure->place());
        }
        Effect::tick();
    }

private:
    WeakPointer<SupporterFigure> m_figure;
};

}  // namespace

SupporterFigure::SupporterFigure(BattleRun& run, const Actor& member, const Actor& supporter,
                                 std::weak_ptr<const int> pause)
    : Effect(run,
             leavesToAllies(supporter) ? "quest_support_skill_cutin_sd_move_allyside_anim.ssd"
                                       : "quest_support_skill_cutin_sd_move_enemyside_anim.ssd",
             entranceOf(member), FieldDepth::SupporterBack + kFigure),
      m_member(const_cast<Actor*>(&member)),
      m_supporter(const_cast<Actor*>(&supporter)),
      m_pause(std::move(pause)),
      m_leavesToAllies(leavesToAllies(supporter)),
      m_motions(supporter) {
    // Without a player there are no marks, so helps and goes, which need one for place(), are
    // never called.
    if (!player()) {
        return;
    }
    // A negative frame number counts as 0. With m_goFrame at 0 he would wait from the start for as
    // long as the pause is held.
    m_helpFrame = std::max(0, player()->getFrameNoOfTag("support_sd_effect"));
    m_goFrame = std::max(0, player()->getFrameNoOfTag("support_sd_go"));
    player()->addChild(m_motions.node());
    standOut(false);
    m_motions.show(Motion::Wait, true);
    follow();
    run.events->addListener<AnimationSkip>(this);
    onEachMark("support_sd_effect", [this] { helps(); });
    onEachMark("support_sd_go", [this] { goes(); });
    onEachMark("support_sd_hide", [this] { m_motions.node()->setVisible(false); });
}

float SupporterFigure::sizeOf(const Actor& actor) const {
    // The index is the unit size, kept within 0 to 5: size 4 at a scale of 0.5 gives 0.7, and size
    // 9 counts as 5.
    constexpr std::array kBySize{1.0f, 0.8f, 1.0f, 1.2f, 1.4f, 1.6f};
    const auto size = static_cast<size_t>(std::clamp(actor.parameter.unitSize, 0, 5));
    return kBySize[size] * actor.transform.scale;
}

engine::Point SupporterFigure::place() const {
    const CharacterPlace& own = m_supporter->transform;
    // Adds back what follow takes away. With the part at 50 and his own x at 120 the node lies at
    // -70, and -70 + 120 gives 50 from the player again.
    return player()->getPosition() + m_motions.node()->getPosition() +
           engine::Point{own.currentX, own.currentY};
}

void SupporterFigure::helps() {
    m_run.elements->add<HelpingLight>(*this)->setScale(sizeOf(*m_supporter));
    // The light shines in either case; the miss is shown at whoever the skill was meant to reach:
    // the member, or the supporter's own place when he leaves towards the enemies.
    if (!canSupport(*m_run.battle, *m_member)) {
        const CharacterPlace& member = m_member->transform;
        m_run.elements->add<Effect>(
            "quest_support_skill_miss_anim.ssd",
            m_leavesToAllies ? engine::Point{member.currentX, member.currentY} : place(),
            FieldDepth::SupporterBack + kEffect);
    }
}

void SupporterFigure::goes() {
    m_motions.show(Motion::Go, true);
    if (m_leavesToAllies && canSupport(*m_run.battle, *m_member)) {
        const CharacterPlace& member = m_member->transform;
        m_run.elements
            ->add<Effect>("support_effect_mainchara_anim.ssd",
                          engine::Point{member.currentX, member.currentY},
                          FieldDepth::SupporterBack + kEffect)
            ->setScale(sizeOf(*m_member));
    }
}

void SupporterFigure::follow() {
    LTSSPartState part;
    if (player()->getPartState(part, m_leavesToAllies ? "fade_dummy" : "sd_move_null")) {
        // His motions lie where he would stand as a member.
        const CharacterPlace& own = m_supporter->transform;
        // The motions add his own place when they are drawn, so it is subtracted here to bring him
        // exactly onto the part.
        m_motions.node()->setPosition(
            {std::trunc(part.x) - own.currentX, std::trunc(part.y) - own.currentY});
        // Only on the way to the allies does he fade with the part; not every state has a sprite
        // to take the opacity from.
        if (m_leavesToAllies && part.sprite) {
            m_motions.setOpacity(part.sprite->getOpacity());
        }
    }
}

void SupporterFigure::tick() {
    // Stops one frame before the mark, since reaching it would call goes: with the mark at 90 he
    // stays at 89 until the last holder lets go of the pause. His motions go on meanwhile.
    const bool mustWait =
        player() && !m_pause.expired() && player()->getCurrentFrame() + 1 >= m_goFrame;
    if (!mustWait) {
        Effect::tick();
    }
    if (player() && !hasEnded()) {
        m_motions.next();
        follow();
    }
}

void SupporterFigure::standOut(bool isBefore) {
    if (player()) {
        player()->setZOrder(static_cast<int>(isBefore ? FieldDepth::SupporterBack + kFigure
                                                      : characterDepth(player()->getPosition().y)));
    }
}

void SupporterFigure::hear(const AnimationSkip&) {
    // Jumps only forwards, and to the frame before the mark, so that the next step still reaches
    // it and he helps.
    if (player() && player()->getCurrentFrame() < m_helpFrame) {
        player()->specifyFrame(m_helpFrame - 1);
    }
}

}  // namespace Quest
