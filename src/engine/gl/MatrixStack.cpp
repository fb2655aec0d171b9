/*
 * Keeps each matrix with a revision, so that a cache can tell by one comparison of numbers whether
 * what it worked out still holds.
 */
#include "engine/gl/MatrixStack.h"

namespace engine {

MatrixStack& MatrixStack::projection() {
    static auto& stack = *new MatrixStack();
    return stack;
}

MatrixStack& MatrixStack::modelView() {
    static auto& stack = *new MatrixStack();
    return stack;
}

void MatrixStack::pop() {
    // The last entry stays, since top() reads the back unchecked.
    if (m_entries.size() > 1) {
        m_entries.pop_back();
    }
}

void MatrixStack::load(const Matrix& matrix) {
    // Loading an equal matrix again still gives a new revision, except for the identity.
    m_entries.back() = {matrix, matrix == Matrix() ? kIdentityRevision : newRevision()};
}

void MatrixStack::multiply(const Matrix& matrix) {
    load(top() * matrix);
}

uint64_t MatrixStack::newRevision() {
    static uint64_t last = kIdentityRevision;
    return ++last;
}

}  // namespace engine
