#pragma once

#include <cstdint>
#include <vector>

#include "engine/Matrix.h"

namespace engine {

// The two stacks that place what is drawn. The model-view one carries the node being drawn.
class MatrixStack {
public:
    static MatrixStack& projection();
    static MatrixStack& modelView();

    MatrixStack() : m_entries(1) {}

    void push() { m_entries.push_back(m_entries.back()); }
    void push(const Matrix& matrix, uint64_t revision) { m_entries.push_back({matrix, revision}); }
    void pop();
    void loadIdentity() { m_entries.back() = Entry(); }
    void load(const Matrix& matrix);
    void multiply(const Matrix& matrix);

    const Matrix& top() const { return m_entries.back().matrix; }
    // Equal revisions mean equal matrices.
    uint64_t revision() const { return m_entries.back().revision; }
    static uint64_t newRevision();

private:
    static constexpr uint64_t kIdentityRevision = 1;
    struct Entry {
        Matrix matrix;
        uint64_t revision = kIdentityRevision;
    };

    std::vector<Entry> m_entries;
};

}  // namespace engine
