#pragma once
#include "engine/standard.h"

class Image;
class Object;

// What a panel shows beside its rows.
namespace Stand {
constexpr float ROTATION_SPEED = 10;  // degrees a second

// They turn beside each other, each around its own middle, and a finger turns them all.
void Show(Image& in, const std::vector<Object*>& models);
void Show(Image& in, const std::vector<Object*>& models, vec3 space);  // for what has no size of its own: smoke, sparks
// A still picture of a land with all that stands on it, as its scene is looked at.
void ShowLand(Image& in, const std::string& scenery);
// Those that turn there now, alone and large, with nothing behind them.
void WritePicture(const std::string& path);
void Clear(Image& in);
}  // namespace Stand
