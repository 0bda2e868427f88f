#pragma once

class World;

// Where the game begins. Everything else follows from the objects that this makes.
void StartFirstScene(World& world);
