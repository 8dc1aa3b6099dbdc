// Scenes and stored models are data. An object in a file:
//
//     {"name": "Desk", "at": [1, 0, 2], "turn": 90, "tag": "Desk", "layer": "item",
//      "use": "furniture/desk",                      places another stored model or scene file here
//      "Seat": {"type": 1},                          a component (capital letter): the fields that differ
//      "parts": {"Lid/Hinge": {"turn": [0, 30, 0]}}, changes objects below the placed model, by path
//      "repeat": {"count": 8, "step": [1.2, 0, 0], "from": 1},   copies; "{}" in a name becomes the copy's number
//      "children": [ ... ]}
//
// `assets/models/*.json` hold stored models by resource name ("foods/Tuna": {...}), `assets/scenes/*.json` one tree
// each.
#pragma once
#include "engine/files/data.h"
#include "engine/scene/scene.h"

/// Reads all scenes and stored models. False if a file is broken, which is reported with its line.
bool canReadScenes();
/// Builds the scene file `scenes/<name>.json` at the top level. False when it can't be read.
bool buildScene(const std::string& name);
/// Builds one object of a file, with everything below it.
ObjectRef buildObject(const Data& data, ObjectRef parent = nullptr);
/// Resource names of all stored models, in order.
std::vector<std::string> storedModels();
/// Data of a stored model; empty when there is none.
Data modelData(std::string_view name);
