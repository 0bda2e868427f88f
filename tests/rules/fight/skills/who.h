#pragma once

// Those who take part in a test of skills, by name.
constexpr const char *ME = "me", *ENEMY = "enemy", *ALLY = "ally";
