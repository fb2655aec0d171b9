/*
 * Moves through a sequence with the engine's updates and poses a pool of sprites for the current
 * frame. update() advances the playback, which tells listeners of the user data on the way, then
 * redraws and last tells the end. Pictures and part states are kept by the sequence's own indexes,
 * the sprites by the order of the poses. Listeners may move the player or change its animation
 * meanwhile, so position and sequence are looked at anew after they were told.
 */
#include "framework/ui/sequence/SSPlayer.h"

#include "engine/Director.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "framework/ui/sequence/SSPartChain.h"

SSPlayer* SSPlayer::create(const std::string& file, const std::string& imageFolder, int loop,
                           const Replacements& replacements) {
    auto sequence = SSSequenceFiles::load(file);
    SSPlayer* player = sequence ? create() : nullptr;
    if (player) {
        player->setAnimation(std::move(sequence), imageFolder, loop, replacements);
    }
    return player;
}

// m_body has to exist before an animation is set or cleared, as both use it unchecked.
bool SSPlayer::init() {
    m_body = Node::create();
    addChild(m_body);
    scheduleUpdate();
    return Node::init();
}

// Position, step and loop count start afresh, but a playing player goes on playing. The loop is
// set after the reset, which would wipe it out. The states get their size before the first frame
// is shown, because showPose() writes to them by part index.
void SSPlayer::setAnimation(std::shared_ptr<const SSSequence> sequence,
                            const std::string& imageFolder, int loop,
                            const Replacements& replacements) {
    clearAnimation();
    m_sequence = std::move(sequence);
    m_playback = {};
    setLoop(loop);
    if (m_sequence) {
        m_states.resize(m_sequence->getParts().size());
        loadImages(imageFolder, replacements);
        showFrame(0);
    }
}

// Places and states hold bare pointers to the children of m_body, so they have to go together with
// them.
void SSPlayer::clearAnimation() {
    m_body->removeAllChildren();
    m_places.clear();
    m_states.clear();
    m_images.clear();
    m_sequence = nullptr;
}

// Pictures that aren't used stay null at their index, so that a part's image number still fits. A
// replacement is looked for in the same folder: "ui" and "a.png" give "ui/a.png". An empty name
// loads nothing.
void SSPlayer::loadImages(const std::string& folder, const Replacements& replacements) {
    const bool needsSlash = !folder.empty() && folder.back() != '/';
    const std::string start = needsSlash ? folder + '/' : folder;
    m_images.resize(m_sequence->getImages().size());
    for (const int index : m_sequence->getUsedImages()) {
        if (index < 0 || size_t(index) >= m_images.size()) {
            continue;
        }
        const std::string& name = m_sequence->getImages()[index];
        const auto replacement = replacements.find(name);
        const std::string& file = replacement == replacements.end() ? name : replacement->second;
        if (!file.empty()) {
            m_images[index] = engine::TextureCache::instance().add(start + file);
        }
    }
}

// The loop count stays, so a player that has reached its limit doesn't move again on play() until
// the count is cleared or the limit changed.
void SSPlayer::stop() {
    m_isPlaying = false;
    head();
}

void SSPlayer::setLoop(int loop) {
    if (loop >= 0) {
        m_playback.loopLimit = loop;
    }
}

void SSPlayer::setFrameSkipEnabled(bool isEnabled) {
    m_isSkipping = isEnabled;
    // Drops the part of a frame already gone, so 3.7 becomes 3 and the new way of counting starts
    // on a whole frame.
    m_playback.position = std::floor(m_playback.position);
}

// Without an animation the upper bound would be -1, below the lower one, which std::clamp doesn't
// allow; hence the inner max.
void SSPlayer::moveTo(int frame) {
    m_playback.position =
        static_cast<float>(std::clamp(frame, 0, std::max(getTotalFrame() - 1, 0)));
    m_hasJumped = true;
}

void SSPlayer::update(float dt) {
    if (!m_sequence) {
        return;
    }
    // A listener may let go of the player; this keeps it alive until the end of the update.
    const engine::Ref<SSPlayer> kept(this);
    SSPlayback::Outcome outcome = SSPlayback::Outcome::Goes;
    if (m_isPlaying && !m_playback.isFinished()) {
        // With skipping, 0.1 seconds at 30 frames a second are 3 frames, times the step.
        const float time = m_isSkipping ? dt : engine::Director::instance().getFrameInterval();
        const auto rate = static_cast<float>(m_sequence->getFrameRate());
        outcome = m_playback.advance(time * rate, getTotalFrame(),
                                     [this](int frame) { return tellUserData(frame); });
    }
    showFrame(m_playback.frame());
    if (outcome == SSPlayback::Outcome::Ended) {
        tellEnd();
    }
}

// The local pointer keeps the sequence alive if a listener sets another one. A jump doesn't cut
// the frame's data short: the rest is still told, and only then does the answer stop advance()
// from overwriting the new position.
bool SSPlayer::tellUserData(int frame) {
    m_hasJumped = false;
    const auto sequence = m_sequence;
    for (const SSUserData& data : sequence->getUserData(frame)) {
        m_delegates.tell([&](SSPlayerDelegate& delegate) { delegate.onUserData(*this, data); });
    }
    return m_hasJumped || m_sequence != sequence;
}

void SSPlayer::tellEnd() {
    // Works on a copy, so the callback may replace itself while it runs.
    if (const auto ended = m_ended) {
        ended(*this);
    } else {
        m_delegates.tell([this](SSPlayerDelegate& delegate) { delegate.onPlayEnd(*this); });
    }
}

// The pool grows on demand and shrinks only with clearAnimation(). The reference holds until the
// pool next grows.
const SSPlayer::Place& SSPlayer::placeAt(size_t index) {
    while (m_places.size() <= index) {
        const Place place{Node::create(), SSPartSprite::create()};
        place.holder->addChild(place.sprite);
        m_body->addChild(place.holder);
        m_places.push_back(place);
    }
    return m_places[index];
}

void SSPlayer::showFrame(int frame) {
    if (!m_sequence) {
        return;
    }
    for (const Place& place : m_places) {
        place.holder->setVisible(false);
    }
    // Part 0 keeps its last state. The others lose theirs, so one without a pose in this frame has
    // no sprite.
    for (size_t i = 1; i < m_states.size(); ++i) {
        m_states[i] = {};
    }
    size_t index = 0;
    for (const SSSequence::Pose& pose : m_sequence->getPoses(frame)) {
        showPose(pose, placeAt(index++));
    }
    // Waits for all poses, since a child's pose may come before its parent's.
    if (m_sequence->areTransformsInherited()) {
        takeOverTransforms();
    }
}

void SSPlayer::showPose(const SSSequence::Pose& pose, const Place& place) {
    const float factor = engine::Director::instance().getContentScaleFactor();
    const SSSequence::Part& part = m_sequence->getParts()[pose.part];
    PartState& state = m_states[pose.part];
    // Poses have y and rotation the other way round than nodes: at factor 2, (20, 10) becomes (10,
    // -5). The state is set before the checks below, so that a part which isn't drawn still moves
    // its children.
    state = {{pose.position.x / factor, -pose.position.y / factor},
             -pose.rotation,
             pose.scaleX,
             pose.scaleY,
             nullptr};
    const bool hasImage = part.image >= 0 && size_t(part.image) < m_images.size();
    if (!part.isDrawn || !hasImage || pose.source.width <= 0 || pose.source.height <= 0) {
        return;
    }
    SSPartPicture picture = pose.picture;
    picture.texture = m_images[part.image];
    picture.source = {pose.source.origin() / factor, pose.source.size() / factor};
    picture.alphaBlend = part.alphaBlend;
    picture.opacity *= static_cast<float>(m_opacity) / 255;
    picture.color = m_color;
    engine::Quad quad = place.sprite->show(picture);
    engine::Vertex* const corners[] = {&quad.topLeft, &quad.topRight, &quad.bottomLeft,
                                       &quad.bottomRight};
    for (size_t i = 0; i < std::size(corners); ++i) {
        corners[i]->x += pose.corners[i].x;
        corners[i]->y -= pose.corners[i].y;
    }
    // show() has set the quad without the moved corners, so it is set once more.
    place.sprite->setQuad(quad);

    // The origin counts from the source's corner: 16 of 32 gives 0.5. The sizes are above 0 by the
    // check above.
    place.sprite->setAnchorPoint(
        {pose.origin.x / pose.source.width, pose.origin.y / pose.source.height});
    place.sprite->setPosition(state.position);
    place.sprite->setRotation(state.rotation);
    place.sprite->setScaleX(pose.scaleX);
    place.sprite->setScaleY(pose.scaleY);
    place.holder->setVisible(!pose.isHidden);
    // Set for a hidden part too, which therefore still gets its parents' transform.
    state.sprite = place.sprite;
}

// Needs each parent to have a lower index than its child, so that its chain is ready. A chain
// leaves out the part's own transform, which its sprite has already; it goes to the holder around
// the sprite.
void SSPlayer::takeOverTransforms() {
    std::vector<engine::AffineTransform> chains(m_states.size());
    for (size_t i = 1; i < m_states.size(); ++i) {
        const int parent = m_sequence->getParts()[i].parent;
        const PartState& state = m_states[parent];
        chains[i] = SSPartChain{state.position, state.rotation, state.scaleX, state.scaleY}.below(
            chains[parent]);
        if (m_states[i].sprite) {
            m_states[i].sprite->getParent()->setAdditionalTransform(chains[i]);
        }
    }
}

// Empty without an animation or for an unknown name. The sprite in it may serve another part in
// the next frame.
std::optional<SSPlayer::PartState> SSPlayer::getPartState(const std::string& name) const {
    const int part = m_sequence ? m_sequence->indexOfPart(name) : -1;
    return part < 0 ? std::nullopt : std::optional(m_states[part]);
}

// The colour ends up in the vertices, so the frame has to be posed again.
void SSPlayer::setColor(const engine::Color3& color) {
    m_color = color;
    showFrame(m_playback.frame());
}

void SSPlayer::setOpacity(uint8_t opacity) {
    m_opacity = opacity;
    showFrame(m_playback.frame());
}
