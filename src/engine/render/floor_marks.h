#pragma once
#include "engine/render/view.h"

// Cells painted on the floor: the lines of a grid, and areas whose border runs around all cells of one colour.
class FloorMarks : public View {
 public:
  int sides = 6;         // of a cell
  float radius = 2.23f;  // to its corners
  bool showsGrid = true;
  std::string gridColour = "earth";
  std::vector<vec3> rows;   // of hexagons that are there from the start: row, first and last column
  Colour fill{0, 0, 0, 0};  // and how they are painted
  DESCRIBED_CLASS(FloorMarks)

  // The middle of a hexagon whose rows run along x.
  static vec3 HexMiddle(int column, int row, float radius);
  void SetCells(std::vector<vec3> middles);  // in the object's space
  int Count() const { return int(cells_.size()); }
  void Paint(int cell, Colour colour);  // its opacity says how strongly; 0 wipes it off
  void Wipe();

 protected:
  void OnCreate() override;
  void Draw(DrawList& list) override;

 private:
  struct Cell {
    vec3 middle{0};
    Colour colour{0, 0, 0, 0};
    std::vector<int> beside;  // the cell behind each side, or -1
  };
  void DrawGrid(DrawList& list, const Cell& cell, uint32_t seed) const;
  void DrawArea(DrawList& list, const Cell& cell) const;
  // A ring of the cell's shape between two shares of its radius, or only one side of it.
  void Band(DrawList& list, vec3 middle, vec2 from, vec2 to, vec4 inner, vec4 outer, int side = -1) const;
  std::vector<Cell> cells_;
};

// A ring of light on the floor, for whoever is chosen.
class FloorRing : public View {
 public:
  std::string colour = "reach";
  float radius = 1.2f, width = 0.14f;
  float strength = 0.9f;
  DESCRIBED_CLASS(FloorRing)

 protected:
  void Draw(DrawList& list) override;
};
