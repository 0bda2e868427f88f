#pragma once
// What nearly every file uses; precompiled, with the engine headers that CMakeLists.txt names.
#include <algorithm>
#include <array>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <functional>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;
