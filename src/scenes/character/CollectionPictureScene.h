/*
 * Declares the screen for one collection's picture, which keeps its own constant copy of the
 * collection and so does not depend on the list that opened it.
 */
#pragma once

#include "data/character/CollectionBook.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// One collection: what its characters have uncovered of the picture.
class CollectionPictureScene : public RZNormalScene {
public:
    explicit CollectionPictureScene(CharacterCollection collection)
        : m_collection(std::move(collection)) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void showPicture();
    void addPicture(const std::string& file, int depth);
    void addPart(int characterId);

    const CharacterCollection m_collection;
    HeldResources m_pictures;
};
