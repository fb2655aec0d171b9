/*
 * Keeps the tree of nodes: their transforms, their order, their life on the stage and their
 * drawing. Setters mark the cached transforms stale, and these are worked out when next read or
 * visited. Children are held by reference and point back with a plain pointer, so whatever takes a
 * child out also clears its parent. Enter, exit and cleanup hooks may change the tree while it is
 * being walked, which is why walks that call them use a copy and check the parent again. Actions
 * and timers are handed to their managers, with the node as the key.
 */
#include "engine/Node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Scheduler.h"
#include "engine/Touch.h"
#include "engine/actions/ActionManager.h"
#include "engine/gl/MatrixStack.h"
#include "framework/core/Log.h"

namespace engine {
namespace {

float radians(float degrees) {
    return degrees * std::numbers::pi_v<float> / 180;
}

// The parent's matrix times a flat transform, which leaves most of the product out.
Matrix place(const Matrix& parent, const AffineTransform& t, float z) {
    // The matrix lies column by column, so p[row], p[4 + row], p[8 + row] and p[12 + row] form one
    // row. Under an identity parent, a shift by (3, 4) with z 2 gives the last column 3, 4, 2, 1.
    const float* p = parent.m.data();
    Matrix placed;
    for (int row = 0; row < 4; ++row) {
        placed.m[row] = t.a * p[row] + t.b * p[4 + row];
        placed.m[4 + row] = t.c * p[row] + t.d * p[4 + row];
        placed.m[8 + row] = p[8 + row];
        placed.m[12 + row] = t.tx * p[row] + t.ty * p[4 + row] + z * p[8 + row] + p[12 + row];
    }
    return placed;
}

// One counter serves all nodes. A child that is added again or reordered gets a higher number and
// so goes behind its equals in the list.
uint32_t nextArrival() {
    static uint32_t last = 0;
    return ++last;
}

}  // namespace

// What few nodes have.
struct Node::Extras {
    AffineTransform additional;
    Matrix camera;
    // Spares pushTransform() the camera products when the extras were made only for an additional
    // transform.
    bool hasCamera = false;
};

Node* Node::create() {
    return make<Node>();
}

Node::Node() = default;

Node::~Node() {
    if (m_actions) {
        ActionManager::instance().forget(this);
    }
    // Children may outlive the node when something else holds them, and their parent pointer would
    // then dangle.
    for (Node* child : m_children) {
        child->m_parent = nullptr;
    }
}

bool Node::init() {
    return true;
}

// ---- place and shape ----

void Node::setPosition(const Point& position) {
    // Only marks the transform as stale, so several setters in a row cost one calculation.
    m_position = position;
    transformChanged();
}

void Node::setScale(float scale) {
    m_scaleX = m_scaleY = scale;
    transformChanged();
}

void Node::setScaleX(float scale) {
    m_scaleX = scale;
    transformChanged();
}

void Node::setScaleY(float scale) {
    m_scaleY = scale;
    transformChanged();
}

void Node::setRotation(float degrees) {
    m_rotation = degrees;
    transformChanged();
}

void Node::setSkewX(float degrees) {
    m_skewX = degrees;
    transformChanged();
}

void Node::setSkewY(float degrees) {
    m_skewY = degrees;
    transformChanged();
}

// The anchor point is a fraction of the size, so a new size also shifts the lower left corner.
void Node::setContentSize(const Size& size) {
    m_contentSize = size;
    transformChanged();
}

void Node::setAnchorPoint(const Point& anchor) {
    m_anchorPoint = anchor;
    transformChanged();
}

Point Node::getAnchorPointInPoints() const {
    return {m_anchorPoint.x * m_contentSize.width, m_anchorPoint.y * m_contentSize.height};
}

void Node::setAnchorIgnored(bool isIgnored) {
    m_isAnchorIgnored = isIgnored;
    transformChanged();
}

void Node::setVertexZ(float z) {
    m_vertexZ = z;
    transformChanged();
}

Node::Extras& Node::extras() {
    if (!m_extras) {
        m_extras = std::make_unique<Extras>();
    }
    return *m_extras;
}

void Node::setAdditionalTransform(const AffineTransform& transform) {
    extras().additional = transform;
    transformChanged();
}

const Matrix& Node::getCamera() const {
    // Reading shares one default matrix, so asking for a camera doesn't create the extras.
    static const Matrix none;
    return m_extras ? m_extras->camera : none;
}

void Node::setCamera(const Matrix& camera) {
    extras().camera = camera;
    // A camera equal to a default matrix counts as none. Only the world matrix is marked stale, as
    // the transform to the parent doesn't contain the camera.
    m_extras->hasCamera = camera != Matrix();
    m_isWorldDirty = true;
}

bool Node::isVisibleInTree() const {
    const Node* node = this;
    // Running past the root means that nobody on the way was hidden. Being on the stage isn't
    // asked: a visible node without a parent passes too.
    while (node && node->m_isVisible) {
        node = node->m_parent;
    }
    return !node;
}

const AffineTransform& Node::getNodeToParentTransform() const {
    if (!m_isTransformDirty) {
        return m_transform;
    }
    m_isTransformDirty = false;

    AffineTransform t{m_scaleX, 0, 0, m_scaleY};
    if (m_rotation != 0) {
        // The angle is negated because the matrix turns counter-clockwise while rotation counts
        // clockwise: at 90 degrees c is 0 and s is -1, and (1, 0) goes to (0, -1).
        const float c = std::cos(radians(-m_rotation));
        const float s = std::sin(radians(-m_rotation));
        t = {c * m_scaleX, s * m_scaleX, -s * m_scaleY, c * m_scaleY};
    }
    if (m_skewX != 0 || m_skewY != 0) {
        // The skew comes first, then scale and rotation, since then() applies its argument last.
        t = AffineTransform{1, std::tan(radians(m_skewY)), std::tan(radians(m_skewX)), 1}.then(t);
    }
    const Point anchor = getAnchorPointInPoints();
    // The pivot is where the anchor has to land, and t has no shift yet when it is applied to the
    // anchor. Size 100 by 50 with a centred anchor, position (200, 100) and scale 2 give the
    // corner (100, 50). With the anchor ignored the pivot is (250, 125), and at scale 1 the corner
    // lies at the position itself.
    const Point pivot = m_isAnchorIgnored ? m_position + anchor : m_position;
    const Point corner = pivot - t.apply(anchor);
    t.tx = corner.x;
    t.ty = corner.y;
    m_transform = m_extras ? m_extras->additional.then(t) : t;
    return m_transform;
}

AffineTransform Node::getNodeToWorldTransform() const {
    // Multiplies the flat transforms up to the root. Camera and vertex z are left out, so the
    // conversions and touch tests built on this don't follow them.
    AffineTransform transform = getNodeToParentTransform();
    for (const Node* parent = m_parent; parent; parent = parent->m_parent) {
        transform = transform.then(parent->getNodeToParentTransform());
    }
    return transform;
}

Rect Node::getBoundingBox() const {
    return getNodeToParentTransform().apply(Rect({}, m_contentSize));
}

Point Node::convertToWorldSpace(const Point& inNode) const {
    return getNodeToWorldTransform().apply(inNode);
}

Point Node::convertToNodeSpace(const Point& inWorld) const {
    return getNodeToWorldTransform().inverted().apply(inWorld);
}

Point Node::convertTouchToNodeSpace(const Touch* touch) const {
    return convertToNodeSpace(touch->getLocation());
}

// ---- tree ----

void Node::addChild(Node* child) {
    if (child) {
        insertChild(child, child->m_zOrder, child->m_tag);
    }
}

void Node::addChild(Node* child, int zOrder) {
    if (child) {
        insertChild(child, zOrder, child->m_tag);
    }
}

void Node::addChild(Node* child, int zOrder, int tag) {
    if (child) {
        insertChild(child, zOrder, tag);
    }
}

void Node::insertChild(Node* child, int zOrder, int tag) {
    // The hooks below may drop the last other reference to either node.
    const Ref<Node> kept = this;
    const Ref<Node> keptChild = child;
    if (child->m_parent) {
        logMessage(LogLevel::Error, "Node", "a child with tag %d is taken from its parent",
                   child->m_tag);
        // Taken over without cleanup, so the child's actions and timers survive the change of
        // parent.
        child->m_parent->removeChild(child, false);
    }
    // Sorting is needed only if the newcomer belongs before the last child. After z orders 0 and
    // 5, another 5 keeps the list sorted, as its arrival is the latest; a 3 marks it unsorted.
    m_areChildrenUnsorted |= !m_children.empty() && m_children.back()->m_zOrder > zOrder;
    m_children.push_back(child);
    child->m_parent = this;
    child->m_zOrder = zOrder;
    child->m_tag = tag;
    child->m_arrival = nextArrival();
    // The cached world matrix was made for the place under the former parent.
    child->m_isWorldDirty = true;
    // The child is fully linked by now, so its hooks find the parent and siblings. Its onEnter()
    // may take it off again, hence the second look at m_isRunning.
    if (m_isRunning) {
        child->onEnter();
        if (m_hasFinishedTransition && child->m_isRunning) {
            child->onEnterTransitionDidFinish();
        }
    }
}

// The child stays in the list with its parent set throughout, so its exit and cleanup hooks can
// still reach the parent. Taking it out is left to the caller.
void Node::leaveStage(Node* child, bool cleanup) {
    // The child may be in the middle of a call that removes it.
    child->retain();
    child->autorelease();
    if (child->m_isRunning) {
        child->onExit();
    }
    if (cleanup) {
        child->cleanup();
    }
    if (child->m_isRunning && child->m_parent == this) {
        // A hook has brought the child back.
        child->onExit();
    }
}

void Node::removeChild(Node* child, bool cleanup) {
    if (!child || child->m_parent != this) {
        return;
    }
    // What ends with the child may be all that holds its parent.
    const Ref<Node> kept = this;
    leaveStage(child, cleanup);
    // Looked up only now, because the hooks may have changed the list or already removed the
    // child.
    const auto place = std::find(m_children.begin(), m_children.end(), child);
    if (place != m_children.end()) {
        child->m_parent = nullptr;
        m_children.erase(place);
    }
}

void Node::removeChildByTag(int tag, bool cleanup) {
    removeChild(getChildByTag(tag), cleanup);
}

void Node::removeAllChildren(bool cleanup) {
    const Ref<Node> kept = this;
    // The exits may change m_children, so the walk goes over a copy. The parent is checked before
    // each child, as an earlier one may have taken it away, and again after its own hooks; the
    // list itself is trimmed at the end.
    const std::vector<Ref<Node>> children = m_children;
    for (Node* child : children) {
        if (child->m_parent == this) {
            leaveStage(child, cleanup);
        }
        if (child->m_parent == this) {
            child->m_parent = nullptr;
        }
    }
    // The exits may have brought new ones, which stay.
    std::erase_if(m_children, [this](Node* child) { return child->m_parent != this; });
}

void Node::removeFromParent(bool cleanup) {
    if (m_parent) {
        m_parent->removeChild(this, cleanup);
    }
}

void Node::setZOrder(int zOrder) {
    // The parent has to know, since its list must be sorted again.
    if (m_parent) {
        m_parent->reorderChild(this, zOrder);
    } else {
        m_zOrder = zOrder;
    }
}

void Node::reorderChild(Node* child, int zOrder) {
    // Only marks the list, so many changes in a frame share one sort.
    child->m_zOrder = zOrder;
    child->m_arrival = nextArrival();
    m_areChildrenUnsorted = true;
}

void Node::sortChildren() const {
    if (m_areChildrenUnsorted) {
        m_areChildrenUnsorted = false;
        // std::sort doesn't keep equals in place, so the arrival decides between them. Z order 1
        // with arrivals 7 and 4 and z order 0 with arrival 9 come out as 9, 4, 7.
        std::sort(m_children.begin(), m_children.end(), [](const Node* a, const Node* b) {
            return a->m_zOrder != b->m_zOrder ? a->m_zOrder < b->m_zOrder
                                              : a->m_arrival < b->m_arrival;
        });
    }
}

const std::vector<Ref<Node>>& Node::getChildren() const {
    sortChildren();
    return m_children;
}

Node* Node::getChildByTag(int tag) const {
    for (Node* child : getChildren()) {
        if (child->m_tag == tag) {
            return child;
        }
    }
    return nullptr;
}

// ---- life on the stage ----

// Hooks may add and remove children. Who comes on the way gets from its arrival what it needs.
template <class Hook>
void Node::tellChildren(const Hook& hook) {
    const Ref<Node> kept = this;
    // The copy holds references, so a child removed by an earlier hook still exists when its turn
    // comes, and is then skipped because its parent has changed.
    const std::vector<Ref<Node>> children = getChildren();
    for (Node* child : children) {
        if (child->m_parent == this) {
            hook(child);
        }
    }
}

void Node::onEnter() {
    // Set before the children are told, so that a child added by a hook enters through
    // insertChild(). The test below keeps a child that is already running from entering twice, and
    // stops the round if a hook takes this node off the stage.
    m_isRunning = true;
    Scheduler::instance().resume(this);
    tellChildren([this](Node* child) {
        if (m_isRunning && !child->m_isRunning) {
            child->onEnter();
        }
    });
}

void Node::onEnterTransitionDidFinish() {
    // Set first for the same reason: a child added during the round is told by insertChild().
    m_hasFinishedTransition = true;
    tellChildren([](Node* child) {
        if (child->m_isRunning && !child->m_hasFinishedTransition) {
            child->onEnterTransitionDidFinish();
        }
    });
}

void Node::onExit() {
    // Cleared before the children are told, so a child added during the exit isn't entered. Timers
    // are only paused here; cleanup() is what ends them.
    m_isRunning = false;
    m_hasFinishedTransition = false;
    Scheduler::instance().pause(this);
    tellChildren([](Node* child) {
        if (child->m_isRunning) {
            child->onExit();
        }
    });
}

void Node::cleanup() {
    // Actions and timers may be all that holds the node.
    const Ref<Node> kept = this;
    stopAllActions();
    unscheduleAll();
    // Goes through the whole subtree, whether or not the children are running.
    tellChildren([](Node* child) { child->cleanup(); });
}

void Node::visit() {
    // A hidden node skips its whole subtree; the stale marks stay until it is visited again.
    if (m_isVisible) {
        pushTransform();
        visitChildrenAndDraw();
        popTransform();
    }
}

void Node::visitChildrenAndDraw() {
    // The first loop stops at the first child that isn't below 0, so the order must be right
    // before it starts. With z orders -2, 0 and 3 the sequence is -2, the node itself, 0, 3.
    sortChildren();
    size_t i = 0;
    while (i < m_children.size() && m_children[i]->m_zOrder < 0) {
        m_children[i++]->visit();
    }
    draw();
    while (i < m_children.size()) {
        m_children[i++]->visit();
    }
}

void Node::pushTransform() {
    MatrixStack& stack = MatrixStack::modelView();
    // The matrix is rebuilt if the node has changed or if the one above it has a new revision. The
    // new revision given below then makes the children rebuild theirs, while a tree at rest costs
    // only the comparison.
    if (m_isWorldDirty || m_parentRevision != stack.revision()) {
        m_isWorldDirty = false;
        m_parentRevision = stack.revision();
        m_worldMatrix = place(stack.top(), getNodeToParentTransform(), m_vertexZ);
        if (m_extras && m_extras->hasCamera) {
            const Point anchor = getAnchorPointInPoints();
            // Read from right to left: the anchor is moved to the origin, the camera works there,
            // and the anchor is moved back.
            m_worldMatrix = m_worldMatrix * Matrix::translation(anchor.x, anchor.y, 0) *
                            m_extras->camera * Matrix::translation(-anchor.x, -anchor.y, 0);
        }
        m_worldRevision = MatrixStack::newRevision();
    }
    stack.push(m_worldMatrix, m_worldRevision);
}

void Node::popTransform() {
    MatrixStack::modelView().pop();
}

// ---- actions ----

Action* Node::runAction(Action* action) {
    if (action) {
        ActionManager::instance().run(this, action);
    }
    return action;
}

void Node::stopAllActions() {
    // A node without an action list has nothing to stop, so the manager isn't asked.
    if (m_actions) {
        ActionManager::instance().stopAll(this);
    }
}

void Node::stopAction(Action* action) {
    if (m_actions && action) {
        ActionManager::instance().stop(this, action);
    }
}

void Node::stopActionByTag(int tag) {
    stopAction(getActionByTag(tag));
}

Action* Node::getActionByTag(int tag) const {
    if (m_actions) {
        for (Action* action : *m_actions) {
            // Entries may be null, where an action was stopped during a step.
            if (action && action->getTag() == tag) {
                return action;
            }
        }
    }
    return nullptr;
}

size_t Node::getRunningActionCount() const {
    // The gaps are taken off: three entries with one null count as two.
    return m_actions ? m_actions->size() - std::count(m_actions->begin(), m_actions->end(), nullptr)
                     : 0;
}

// ---- timers ----

void Node::scheduleUpdate(int priority) {
    // Off the stage the update is scheduled as paused, and onEnter() resumes it; timers below
    // follow the same rule.
    Scheduler::instance().scheduleUpdate(this, priority, !m_isRunning);
}

void Node::unscheduleUpdate() {
    Scheduler::instance().unscheduleUpdate(this);
}

void Node::scheduleTimer(const FastDelegate1<float>& callback, float interval, int repeat,
                         float delay) {
    Scheduler::instance().schedule(this, callback, interval, repeat, delay, !m_isRunning);
}

void Node::unscheduleTimer(const FastDelegate1<float>& callback) {
    Scheduler::instance().unschedule(this, callback);
}

void Node::unscheduleAll() {
    Scheduler::instance().unscheduleAll(this);
}

}  // namespace engine
