#pragma once

// For the full disk, on which no table can note that the server's data have changed: one byte whose
// place was taken in better times. While it is set, every table of the player counts as dirty.
namespace SpareMark {

void takePlace();
bool isSet();
void set();
void clear();

}  // namespace SpareMark
