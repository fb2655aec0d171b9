#pragma once

#include <map>
#include <optional>
#include <vector>

#include "db/models/master/shop/MstVinclaGashaBoxModel.h"
#include "db/models/master/shop/MstVinclaGashaContentModel.h"
#include "db/models/master/shop/MstVinclaGashaModel.h"
#include "framework/json/ServerObject.h"

// One gacha of a raid as the player has it: the box that he draws from, and what he has drawn.
struct BoxState {
    using Box = MstVinclaGashaBoxModel;
    using Content = MstVinclaGashaContentModel;

    MstVinclaGashaModel gacha;
    std::vector<Box> boxes;         // in their order
    std::optional<Box> box;         // nothing when the master data lack it
    std::vector<Content> contents;  // of that one
    std::map<int64_t, int> drawn;   // pieces, by their content
    int64_t tickets = 0;

    int countAll() const;
    int countLeft() const;
    int countLeft(const Content& content) const;
    bool isLastBox() const;
};

BoxState readBoxState(const MstVinclaGashaModel& gacha, const ServerObject& reply);

// How many pieces one tap can draw.
int countDraws(const BoxState& state, int price, int limit);

// The three buttons: one piece, ten, a hundred.
struct DrawButton {
    int count = 1;
    int price = 0;
    bool isOn = false;
};
std::vector<DrawButton> listDrawButtons(const BoxState& state);

// What is left decides what the player is asked before a new box.
enum class BoxRest {
    Plain,            // and the box never held anything else
    Featured,         // the best is still to come
    WithoutFeatured,  // the best is drawn
    Nothing,
};
BoxRest judgeRest(const BoxState& state);
