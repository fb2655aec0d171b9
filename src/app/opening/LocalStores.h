#pragma once

// What the game keeps on the device: both key-value stores, the device's database and the player's.
namespace LocalStores {

enum class State {
    Ready,
    DeviceDataBroken,  // nothing here can bring the account back
    PlayerDataBroken,  // the server has it all
    Unreachable,       // a full disk, for example; the next try may go well
};

// Opens them all, and makes them on the first start.
State open();

}  // namespace LocalStores
