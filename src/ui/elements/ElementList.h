#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

// Owns what is seen in a battle, each with a tick() of its own and hasEnded(). Those that are added
// are found at once, but only take part from the next tick on.
template <class Element>
class ElementList {
public:
    ElementList() = default;
    ElementList(const ElementList&) = delete;
    ElementList& operator=(const ElementList&) = delete;
    ~ElementList() {
        // One that goes may still ask for those before it.
        while (!m_elements.empty()) {
            m_elements.pop_back();
        }
    }

    template <class T>
    T* add(std::unique_ptr<T> element) {
        T* const added = element.get();
        m_elements.push_back(std::move(element));
        return added;
    }

    // The oldest one of the class for which the test holds, or null.
    template <class T, class Test>
    T* find(Test&& test) const {
        for (const auto& element : m_elements) {
            T* const found = as<T>(*element);
            if (found && test(*found)) {
                return found;
            }
        }
        return nullptr;
    }
    template <class T>
    T* find() const {
        return find<T>([](const T&) { return true; });
    }
    template <class T>
    std::vector<T*> all() const {
        std::vector<T*> elements;
        for (const auto& element : m_elements) {
            if (T* const found = as<T>(*element)) {
                elements.push_back(found);
            }
        }
        return elements;
    }
    template <class Test>
    bool any(Test&& test) const {
        return std::ranges::any_of(m_elements, [&test](const auto& each) { return test(*each); });
    }

    // The newest first.
    void tick() {
        m_joined = m_elements.size();
        for (size_t i = m_joined; i > 0; --i) {
            m_elements[i - 1]->tick();
        }
    }
    // Offers something to the elements, the oldest first, until one takes it.
    template <class Offer>
    bool offer(Offer&& offer) {
        for (size_t i = 0; i < m_joined; ++i) {
            if (!m_elements[i]->hasEnded() && offer(*m_elements[i])) {
                return true;
            }
        }
        return false;
    }
    void removeEnded() {
        const auto hasEnded = [](const auto& element) { return element->hasEnded(); };
        m_joined -= std::count_if(m_elements.begin(), m_elements.begin() + m_joined, hasEnded);
        const auto firstGone =
            std::stable_partition(m_elements.begin(), m_elements.end(), std::not_fn(hasEnded));
        // What goes may add others, so it leaves the list first.
        const std::vector gone(std::make_move_iterator(firstGone),
                               std::make_move_iterator(m_elements.end()));
        m_elements.erase(firstGone, m_elements.end());
    }

private:
    template <class T>
    static T* as(Element& element) {
        return element.hasEnded() ? nullptr : dynamic_cast<T*>(&element);
    }

    std::vector<std::unique_ptr<Element>> m_elements;
    // How many take part; those that were added since stand behind them.
    size_t m_joined = 0;
};
