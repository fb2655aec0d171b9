/*
 * Shows an animation by asking the project for the poses of one frame and putting them on a node
 * tree that is built once per animation: the body, a holder for each part, its sprite and perhaps
 * a nested player. An update first tells user data and advances the playback, then shows the frame
 * it has reached and last reports the end. Nested players are kept stopped; the outer player hands
 * them a frame and an opacity, which they show in their own update. Nothing is shown until play
 * has found an animation in the set that setData chose.
 */
#include "framework/ui/sequence/SSProjectPlayer.h"

#include "engine/Director.h"
#include "framework/ui/sequence/SSPartChain.h"

namespace {

constexpr int kMaxInstances = 512;
constexpr float kRadians = 0.017453292f;

// Turns, spreads and mirrors the part of the texture about its centre.
void changeTexCoords(engine::Quad& quad, const SSProject::Pose& pose) {
    engine::Vertex* const corners[] = {&quad.topLeft, &quad.topRight, &quad.bottomLeft,
                                       &quad.bottomRight};
    const float centerU = (quad.topLeft.u + quad.bottomRight.u) / 2;
    const float centerV = (quad.topLeft.v + quad.bottomRight.v) / 2;
    const float cosine = std::cos(pose.uvRotation * kRadians);
    const float sine = std::sin(pose.uvRotation * kRadians);
    for (engine::Vertex* corner : corners) {
        const float u = corner->u - centerU;
        const float v = corner->v - centerV;
        // The turn comes first, then the scale, then the move, so uvMove is neither turned nor
        // scaled. With u from 0.2 to 0.6 the centre is 0.4, and a scale of 2 gives 0 to 0.8.
        corner->u = (u * cosine - v * sine) * pose.uvScaleX + centerU + pose.uvMove.x;
        corner->v = (u * sine + v * cosine) * pose.uvScaleY + centerV + pose.uvMove.y;
    }
}

// Keeps the middle where it is.
void resize(engine::Quad& quad, const engine::Size& size) {
    const float width = quad.topRight.x - quad.topLeft.x;
    const float height = quad.topLeft.y - quad.bottomLeft.y;
    if (size.width != 0 && width != 0) {
        // Half of the difference goes to each side: x from 0 to 10 with a wanted width of 16
        // becomes -3 to 13. A smaller size makes this negative and draws the sides in.
        const float more = (size.width - width) / 2;
        quad.topLeft.x = quad.bottomLeft.x -= more;
        quad.topRight.x = quad.bottomRight.x += more;
    }
    if (size.height != 0 && height != 0) {
        const float more = (size.height - height) / 2;
        quad.topLeft.y = quad.topRight.y += more;
        quad.bottomLeft.y = quad.bottomRight.y -= more;
    }
}

}  // namespace

bool SSProjectPlayer::init() {
    // The parts hang on a node of their own, so that setFlipX and setFlipY can mirror them without
    // touching the player's own scale.
    m_body = Node::create();
    addChild(m_body);
    m_instancesLeft = std::make_shared<int>(kMaxInstances);
    scheduleUpdate();
    return Node::init();
}

void SSProjectPlayer::setData(const std::string& key) {
    m_key = key;
    const auto set = SSProjectFiles::getInstance().get(key);
    // Sets are compared, not keys, so naming the same set again leaves a running animation alone.
    // Otherwise everything that points into the old set or at its nodes has to go: m_parts holds
    // plain pointers to children of m_body, and m_animation belongs to the set that is released
    // here.
    if (set != m_set) {
        m_body->removeAllChildren();
        m_parts.clear();
        m_animation = nullptr;
        m_set = set;
    }
}

bool SSProjectPlayer::play(const std::string& animation, int loop, int startFrame) {
    const SSProject::Animation* found = m_set ? m_set->project->find(animation) : nullptr;
    if (!found) {
        return false;
    }
    // The same animation keeps its nodes, and with them the textures given by changePartTexture.
    // Hidden parts, however, are made visible again below in either case.
    if (found != m_animation) {
        m_animation = found;
        buildParts();
    }
    for (Part& part : m_parts) {
        part.isVisible = true;
    }
    // This replaces the whole playback, so a step given by setStep has to be set again after play.
    // A negative loop count becomes 0, which is endless. A pause is not lifted here.
    m_playback = {.loopLimit = std::max(loop, 0)};
    m_isPlaying = true;
    // No frame has this number, so the next update tells the user data of the start frame before
    // it moves on.
    m_toldFrame = -1;
    setFrame(startFrame);
    showFrame(getFrame());
    return true;
}

void SSProjectPlayer::setFrame(int frame) {
    // 30 frames allow 0 to 29. The inner max keeps the upper bound from falling to -1 when there
    // is no animation, as clamp needs bounds in order.
    m_playback.position = static_cast<float>(std::clamp(frame, 0, std::max(getMaxFrame() - 1, 0)));
    // tellUserData reads this to notice that a delegate has moved the player during its call.
    m_hasJumped = true;
}

void SSProjectPlayer::buildParts() {
    m_body->removeAllChildren();
    m_parts.clear();
    // The index of a part here is its index in the animation, which poses and parents refer to.
    m_parts.resize(m_animation->parts.size());
    for (size_t i = 0; i < m_parts.size(); ++i) {
        Part& part = m_parts[i];
        part.holder = Node::create();
        part.sprite = SSPartSprite::create();
        part.holder->addChild(part.sprite);
        m_body->addChild(part.holder);
        const std::string& inner = m_animation->parts[i].animation;
        // When no instances are left, the part keeps its sprite but gets no nested player, which
        // ends the recursion through play.
        if (!inner.empty() && *m_instancesLeft > 0) {
            --*m_instancesLeft;
            part.instance = create();
            // The shared counter replaces the one that init made. It and the set must be in place
            // before play, which looks the animation up in the set and builds the next level at
            // once.
            part.instance->m_instancesLeft = m_instancesLeft;
            part.instance->m_set = m_set;
            part.instance->m_key = m_key;
            part.instance->play(inner);
            // Stopping keeps the animation and its parts, so the nested player still shows
            // whatever frame moveInstance sets, but does not advance by itself.
            part.instance->stop();
            part.sprite->addChild(part.instance);
        }
    }
}

int SSProjectPlayer::getLabelToFrame(const std::string& label) const {
    if (!m_animation) {
        return -1;
    }
    const auto found = m_animation->labels.find(label);
    return found == m_animation->labels.end() ? -1 : found->second;
}

const SSProjectPlayer::Part* SSProjectPlayer::find(const std::string& name) const {
    // The first of equal names wins. m_parts is empty whenever m_animation is null, so the loop
    // body has an animation to read.
    for (size_t i = 0; i < m_parts.size(); ++i) {
        if (m_animation->parts[i].name == name) {
            return &m_parts[i];
        }
    }
    return nullptr;
}

SSProjectPlayer::Part* SSProjectPlayer::find(const std::string& name) {
    return const_cast<Part*>(std::as_const(*this).find(name));
}

SSPartSprite* SSProjectPlayer::getPart(const std::string& name) const {
    const Part* part = find(name);
    return part ? part->sprite : nullptr;
}

SSProjectPlayer* SSProjectPlayer::getInstancePartAnimation(const std::string& name) const {
    const Part* part = find(name);
    return part ? part->instance : nullptr;
}

std::optional<engine::Point> SSProjectPlayer::getPartPosition(const std::string& name) const {
    const Part* part = find(name);
    if (!part) {
        return std::nullopt;
    }
    // These are the x and y of the part's translation. placeParts computes them, so a setFrame has
    // its effect here only once the frame has been shown.
    return getPosition() + engine::Point{part->place.m[12], part->place.m[13]};
}

bool SSProjectPlayer::changePartTexture(const std::string& name, engine::Texture* texture) {
    Part* part = find(name);
    if (part) {
        // Takes effect when the part is next shown, and lasts until the parts are built anew.
        part->texture = texture;
    }
    return part;
}

void SSProjectPlayer::setPartVisible(const std::string& name, bool isVisible) {
    if (Part* part = find(name)) {
        part->isVisible = isVisible;
    }
}

bool SSProjectPlayer::changeInstancePart(const std::string& name, const std::string& animation,
                                         bool isIndependent) {
    Part* part = find(name);
    if (!part || !part->instance) {
        return false;
    }
    part->isIndependent = isIndependent;
    part->instance->play(animation);
    part->instance->stop();
    return true;
}

void SSProjectPlayer::update(float dt) {
    if (!m_animation) {
        return;
    }
    // A delegate or callback may release the last outside reference to this player; this one keeps
    // it alive to the end of the update.
    const engine::Ref<SSProjectPlayer> kept(this);
    if (m_toldFrame == -1) {
        tellUserData(getFrame());
    }
    SSPlayback::Outcome outcome = SSPlayback::Outcome::Goes;
    if (m_isPlaying && !m_isPaused && !m_playback.isFinished()) {
        // With skipping, the real time counts: 0.1 s at 30 frames a second is 3 frames. Without
        // it, each update counts as one frame interval, so a slow game slows the animation instead
        // of leaving pictures out.
        const float time = m_isSkipping ? dt : engine::Director::instance().getFrameInterval();
        const auto rate = static_cast<float>(m_animation->frameRate);
        outcome = m_playback.advance(time * rate, getMaxFrame(),
                                     [this](int frame) { return tellUserData(frame); });
    } else {
        // A stopped or paused player can still be moved by setFrame, as nested ones are, and then
        // tells the data of its new frame.
        tellUserData(getFrame());
    }
    showFrame(getFrame());
    if (outcome == SSPlayback::Outcome::Ended) {
        // Cleared before the calls, so that a play from within them is not undone.
        m_isPlaying = false;
        if (SSProjectPlayerDelegate* delegate = m_delegate.get()) {
            delegate->onPlayEnd(*this);
        }
        // A copy, since the callback may set another one while it runs.
        if (const auto ended = m_ended) {
            ended(*this);
        }
    }
}

// A frame that stays is told of once.
bool SSProjectPlayer::tellUserData(int frame) {
    if (frame == m_toldFrame) {
        return false;
    }
    // Noted before the delegate is called, because a play from there sets it back to -1 and that
    // must last.
    m_toldFrame = frame;
    m_hasJumped = false;
    const SSProject::Animation* animation = m_animation;
    for (const SSUserData& data : m_set->project->getUserData(*animation, frame)) {
        if (SSProjectPlayerDelegate* delegate = m_delegate.get()) {
            delegate->onUserData(*this, data);
        }
        // The rest belongs to an animation that is no longer played, so it is dropped, and the
        // caller learns of the jump.
        if (m_animation != animation) {
            return true;
        }
    }
    return m_hasJumped;
}

void SSProjectPlayer::showFrame(int frame) {
    if (!m_animation) {
        return;
    }
    // Poses name just the parts that are present in this frame; the others have to stay hidden.
    for (Part& part : m_parts) {
        part.holder->setVisible(false);
    }
    const std::vector<SSProject::Pose> poses = m_set->project->getPoses(*m_animation, frame);
    std::vector<const SSProject::Pose*> byPart(m_parts.size());
    for (size_t i = 0; i < poses.size(); ++i) {
        Part& part = m_parts[poses[i].part];
        byPart[poses[i].part] = &poses[i];
        // The place in the list of poses is the drawing order, which can differ from frame to
        // frame.
        part.holder->setZOrder(static_cast<int>(i));
        showPart(poses[i], part);
    }
    placeParts(byPart);
}

void SSProjectPlayer::showPart(const SSProject::Pose& pose, Part& part) {
    // Both run from 0 to 255: 128 inside 128 gives 16384 / 255, which is 64.
    const int opacity = m_instanceOpacity * pose.opacity / 255;
    part.holder->setVisible(!pose.isHidden && part.isVisible && opacity > 0);
    // Hidden parts are moved as well, because placeParts reads these values back from the sprite
    // for their children.
    part.sprite->setPosition(pose.position);
    part.sprite->setRotation(-pose.rotation[2]);
    part.sprite->setScaleX(pose.scaleX);
    part.sprite->setScaleY(pose.scaleY);
    // The pose's anchor counts y the other way: 0.25 becomes 0.75.
    part.sprite->setAnchorPoint({pose.anchor.x, 1 - pose.anchor.y});
    showPicture(pose, part, opacity);
    if (part.instance) {
        moveInstance(pose, part, opacity);
    }
}

void SSProjectPlayer::showPicture(const SSProject::Pose& pose, const Part& part, int opacity) {
    const float factor = engine::Director::instance().getContentScaleFactor();
    const std::vector<SSProject::Cell>& cells = m_set->project->getCells();
    SSPartPicture picture;
    if (pose.cell >= 0 && size_t(pose.cell) < cells.size()) {
        const SSProject::Cell& cell = cells[pose.cell];
        // The replacement is cut by the same cell rectangle, so it needs the cell in the same
        // place.
        picture.texture = part.texture ? part.texture.get() : m_set->textures[cell.map].get();
        // Cells are in pixels and the sprite wants points: at a factor of 2, 64 pixels are 32.
        picture.source = {cell.rect.origin() / factor, cell.rect.size() / factor};
    }
    picture.isFlippedX = pose.isFlippedX;
    picture.isFlippedY = pose.isFlippedY;
    picture.alphaBlend = m_animation->parts[pose.part].alphaBlend;
    picture.opacity = static_cast<float>(m_opacity * opacity) / (255 * 255);
    picture.color = m_color;
    picture.colorBlend = pose.colorBlend;
    picture.corners = pose.colors;
    engine::Quad quad = part.sprite->show(picture);
    // Must come before the corners are moved, since it gives both ends of a side the same
    // coordinate and would undo their offsets.
    resize(quad, pose.size);
    engine::Vertex* const corners[] = {&quad.topLeft, &quad.topRight, &quad.bottomLeft,
                                       &quad.bottomRight};
    for (size_t i = 0; i < std::size(corners); ++i) {
        corners[i]->x += pose.corners[i].x;
        corners[i]->y += pose.corners[i].y;
    }
    changeTexCoords(quad, pose);
    part.sprite->setQuad(quad);
}

void SSProjectPlayer::moveInstance(const SSProject::Pose& pose, Part& part, int opacity) {
    SSProject::Instance instance = pose.instance;
    float time = m_playback.position;
    if (part.isIndependent || instance.isIndependent) {
        // The nested animation's own rate turns the time into its frames. It has no animation when
        // its name was not found, and then its time stands still.
        const auto rate = static_cast<float>(
            part.instance->m_animation ? part.instance->m_animation->frameRate : 0);
        part.time += engine::Director::instance().getFrameInterval() * rate;
        time = part.time;
    } else {
        time = std::floor(time);
    }
    if (part.isIndependent) {
        // The range in the file was meant for the instance's former animation, so the whole of the
        // present one is used: 20 frames give 0 to 19.
        instance.start = 0;
        instance.end = part.instance->getMaxFrame() - 1;
    }
    const int frame = instance.frameAt(time);
    if (frame < 0) {
        return;
    }
    part.instance->m_instanceOpacity = opacity;
    // This enters only the place of the nested root, for getPartPosition. The picture already
    // turns with the sprite that the nested player is a child of.
    part.instance->m_instanceRotation = {-pose.rotation[0], -pose.rotation[1], -pose.rotation[2]};
    part.instance->setFrame(frame);
}

void SSProjectPlayer::placeParts(const std::vector<const SSProject::Pose*>& poses) {
    using engine::Matrix;
    const auto turn = [](const std::array<float, 3>& degrees) {
        return Matrix::rotationX(degrees[0] * kRadians) * Matrix::rotationY(degrees[1] * kRadians) *
               Matrix::rotationZ(degrees[2] * kRadians);
    };
    // Parents come before their children, so one pass in index order finds each parent finished.
    // The chain is for drawing and ends at the parent, as the sprite applies its own transform;
    // the place is for getPartPosition and includes the part itself.
    for (size_t i = 0; i < m_parts.size(); ++i) {
        Part& part = m_parts[i];
        if (i == 0) {
            part.chain = {};
            part.place = turn(m_instanceRotation);
        } else {
            const Part& parent = m_parts[m_animation->parts[i].parent];
            const SSPartSprite* sprite = parent.sprite;
            part.chain = SSPartChain{sprite->getPosition(), sprite->getRotation(),
                                     sprite->getScaleX(), sprite->getScaleY()}
                             .below(parent.chain);
            part.place = parent.place;
        }
        part.holder->setAdditionalTransform(part.chain);
        // A part without a pose in this frame keeps its parent's place.
        if (const SSProject::Pose* pose = poses[i]) {
            part.place = part.place * Matrix::translation(pose->position.x, pose->position.y, 0) *
                         turn(pose->rotation) * Matrix::scaling(pose->scaleX, pose->scaleY, 1);
        }
    }
}
