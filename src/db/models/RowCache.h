#pragma once

#include <vector>

// Base of everything that keeps rows in memory. All caches of one kind are emptied together.
template <class Kind>
class RowCache {
public:
    static void emptyAll() {
        // Emptying one may make another.
        for (size_t i = 0; i < caches().size(); ++i) {
            caches()[i]->empty();
        }
    }

    RowCache(const RowCache&) = delete;
    RowCache& operator=(const RowCache&) = delete;

protected:
    RowCache() { caches().push_back(this); }
    ~RowCache() { std::erase(caches(), this); }

    virtual void empty() = 0;

private:
    static std::vector<RowCache*>& caches() {
        // Never destroyed: caches in another library may end later.
        static auto& caches = *new std::vector<RowCache*>;
        return caches;
    }
};
