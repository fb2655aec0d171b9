#pragma once

#include <limits>
#include <memory>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Matrix.h"
#include "engine/Object.h"

namespace engine {

class Action;
class Touch;

// A place in the tree of what is on the screen. A plain node draws nothing and has no size.
class Node : public Object {
public:
    static constexpr int kNoTag = -1;
    static constexpr int kForever = std::numeric_limits<int>::max();

    static Node* create();

    Node();
    ~Node() override;
    virtual bool init();

    // ---- place and shape ----
    const Point& getPosition() const { return m_position; }
    virtual void setPosition(const Point& position);
    float getPositionX() const { return m_position.x; }
    float getPositionY() const { return m_position.y; }
    void setPositionX(float x) { setPosition({x, m_position.y}); }
    void setPositionY(float y) { setPosition({m_position.x, y}); }

    float getScale() const { return m_scaleX; }
    virtual void setScale(float scale);
    float getScaleX() const { return m_scaleX; }
    virtual void setScaleX(float scale);
    float getScaleY() const { return m_scaleY; }
    virtual void setScaleY(float scale);

    // Degrees, clockwise.
    float getRotation() const { return m_rotation; }
    virtual void setRotation(float degrees);
    float getSkewX() const { return m_skewX; }
    void setSkewX(float degrees);
    float getSkewY() const { return m_skewY; }
    void setSkewY(float degrees);

    const Size& getContentSize() const { return m_contentSize; }
    virtual void setContentSize(const Size& size);
    // The node's centre of turning and scaling, as a fraction of the content size. The position is
    // where it lies in the parent, or where the lower left corner lies when the anchor is ignored.
    const Point& getAnchorPoint() const { return m_anchorPoint; }
    virtual void setAnchorPoint(const Point& anchor);
    Point getAnchorPointInPoints() const;
    bool isAnchorIgnored() const { return m_isAnchorIgnored; }
    void setAnchorIgnored(bool isIgnored);

    float getVertexZ() const { return m_vertexZ; }
    void setVertexZ(float z);
    // Works before the node's own transform.
    void setAdditionalTransform(const AffineTransform& transform);
    // A free transform about the anchor point, for nodes that lean into the screen.
    const Matrix& getCamera() const;
    void setCamera(const Matrix& camera);

    bool isVisible() const { return m_isVisible; }
    virtual void setVisible(bool isVisible) { m_isVisible = isVisible; }
    // Whether the node and all its ancestors are visible.
    bool isVisibleInTree() const;

    int getTag() const { return m_tag; }
    virtual void setTag(int tag) { m_tag = tag; }
    Object* getUserObject() const { return m_userObject; }
    void setUserObject(Object* object) { m_userObject = object; }

    // ---- tree ----
    // Without a z order or tag the child's own are used.
    virtual void addChild(Node* child);
    virtual void addChild(Node* child, int zOrder);
    virtual void addChild(Node* child, int zOrder, int tag);

    // With cleanup the actions and timers below the child end; without, they wait for its return.
    virtual void removeChild(Node* child, bool cleanup = true);
    void removeChildByTag(int tag, bool cleanup = true);
    virtual void removeAllChildren(bool cleanup = true);
    void removeFromParent(bool cleanup = true);

    int getZOrder() const { return m_zOrder; }
    void setZOrder(int zOrder);
    // The child becomes the front one of its new z order, also when that is the old one.
    virtual void reorderChild(Node* child, int zOrder);

    Node* getParent() const { return m_parent; }
    // In drawing order: by z order, then by arrival. A walk that adds or removes takes a copy.
    const std::vector<Ref<Node>>& getChildren() const;
    size_t getChildrenCount() const { return m_children.size(); }
    // The first direct child with the tag, or null.
    Node* getChildByTag(int tag) const;

    // ---- life on the stage ----
    bool isRunning() const { return m_isRunning; }
    // An override calls the base's, which goes on to the children.
    virtual void onEnter();
    virtual void onEnterTransitionDidFinish();
    virtual void onExit();
    virtual void cleanup();

    // Draws the node and what is below it: children with a z order below 0, the node, the others.
    virtual void visit();
    virtual void draw() {}

    // ---- actions ----
    // An action runs once at a time. What stops one from inside, by a call in it, starts a copy.
    Action* runAction(Action* action);
    void stopAllActions();
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    Action* getActionByTag(int tag) const;
    // A sequence counts as one.
    size_t getRunningActionCount() const;

    // ---- timers, which stand still while the node isn't running ----
    void scheduleUpdate(int priority = 0);
    void unscheduleUpdate();

    // Interval 0 is every frame. Scheduling again keeps the elapsed time and takes the new values.
    template <class T>
    void schedule(void (T::*callback)(float), float interval = 0, int repeat = kForever,
                  float delay = 0) {
        scheduleTimer({static_cast<T*>(this), callback}, interval, repeat, delay);
    }
    template <class T>
    void scheduleOnce(void (T::*callback)(float), float delay) {
        scheduleTimer({static_cast<T*>(this), callback}, 0, 0, delay);
    }
    template <class T>
    void unschedule(void (T::*callback)(float)) {
        unscheduleTimer({static_cast<T*>(this), callback});
    }
    void unscheduleAll();

    // ---- conversions ----
    // The upright rectangle around the node, in its parent's space.
    Rect getBoundingBox() const;
    const AffineTransform& getNodeToParentTransform() const;
    AffineTransform getNodeToWorldTransform() const;
    Point convertToWorldSpace(const Point& inNode) const;
    Point convertToNodeSpace(const Point& inWorld) const;
    Point convertTouchToNodeSpace(const Touch* touch) const;

protected:
    void reserveChildren(size_t count) { m_children.reserve(count); }

    // For classes that override visit(): the matrix of the node on top of the stack, and off again.
    void pushTransform();
    void popTransform();
    // The children with a z order below 0, the node's own drawing, the others.
    void visitChildrenAndDraw();

    // Changes whenever what the node draws has moved on the screen; for cached vertices.
    uint64_t getWorldRevision() const { return m_worldRevision; }
    const Matrix& getWorldMatrix() const { return m_worldMatrix; }

private:
    friend class ActionManager;
    struct Extras;

    void insertChild(Node* child, int zOrder, int tag);
    // What a child goes through on its way out; it still is one afterwards.
    void leaveStage(Node* child, bool cleanup);
    // Calls the hook for the children that are there now and still are when their turn comes.
    template <class Hook>
    void tellChildren(const Hook& hook);
    void sortChildren() const;
    void transformChanged() { m_isTransformDirty = m_isWorldDirty = true; }
    Extras& extras();
    void scheduleTimer(const FastDelegate1<float>& callback, float interval, int repeat,
                       float delay);
    void unscheduleTimer(const FastDelegate1<float>& callback);

    Point m_position;
    float m_scaleX = 1;
    float m_scaleY = 1;
    float m_rotation = 0;
    float m_skewX = 0;
    float m_skewY = 0;
    float m_vertexZ = 0;
    Point m_anchorPoint;
    Size m_contentSize;
    int m_zOrder = 0;
    int m_tag = kNoTag;
    bool m_isVisible = true;
    bool m_isAnchorIgnored = false;
    bool m_isRunning = false;
    bool m_hasFinishedTransition = false;
    mutable bool m_isTransformDirty = true;
    bool m_isWorldDirty = true;
    mutable bool m_areChildrenUnsorted = false;

    Node* m_parent = nullptr;
    mutable std::vector<Ref<Node>> m_children;
    uint32_t m_arrival = 0;
    // A gap where one was stopped during a step.
    std::unique_ptr<std::vector<Ref<Action>>> m_actions;
    Ref<Object> m_userObject;
    std::unique_ptr<Extras> m_extras;

    mutable AffineTransform m_transform;
    Matrix m_worldMatrix;
    uint64_t m_worldRevision = 0;
    uint64_t m_parentRevision = 0;
};

}  // namespace engine
