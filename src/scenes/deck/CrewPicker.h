#pragma once

#include "scenes/deck/CrewBoxScene.h"

// Fills a single place of a crew, and goes back at once.
class CrewPicker : public CrewBoxScene {
public:
    CrewPicker(const CrewVisit& visit, size_t page, int place)
        : CrewBoxScene(visit, page), m_place(place) {}

private:
    void prepare(BoxUse& use) override;
    const rzresource::StringResource& getTitle() const override;
    void tap(const Record& character);
    void showSupporter(const Record& character);
    void finish();

    const int m_place;
};
