#pragma once
#include <deque>

#include "rules/fight/hex/HexCoord.h"

namespace Tavmoor::Hexagons {

// A cell of a path or of a reachable set.
struct HexPathNode {
  HexCoord Location;
  int PathCost = 0;       // from the origin of the search
  int FromDirection = 0;  // back to the predecessor; not reduced to 0..5
  HexCoord Ancestor() const { return Location.Neighbor(FromDirection); }
};

// Best-first searches over cells. The caller says what a step costs; 0 means that it is impossible. Among equal costs
// fewer turns win, then the order of discovery: fights depend on it.
class HexSearch {
 public:
  using MoveCost = std::function<uint32_t(const HexPathNode& from, HexCoord to)>;

  // Cells between these corners are found without a table; the rest still works.
  void SetBounds(HexCoord low, HexCoord high);

  // From the first cell after the origin to the target. No value when it can't be reached.
  template <class Cost>
  std::optional<std::vector<HexPathNode>> Path(HexCoord origin, HexCoord target, const Cost& cost,
                                               bool uniformOnEntry = false) {
    std::optional<std::vector<HexPathNode>> path;
    Explore(origin, cost, uniformOnEntry, [&](const Node& node) {
      if (node.hex == target) path = Trace(&node);
      return path.has_value();
    });
    return path;
  }

  // How long Path would be to each of the targets, -1 where there is none. What lies on the way is the same for all.
  template <class Cost>
  std::vector<int> Lengths(HexCoord origin, std::span<const HexCoord> targets, const Cost& cost) {
    std::vector<int> lengths(targets.size(), -1);
    size_t missing = targets.size();
    if (missing == 0) return lengths;
    Explore(origin, cost, false, [&](const Node& node) {
      for (size_t i = 0; i < targets.size(); ++i)
        if (lengths[i] < 0 && targets[i] == node.hex) {
          lengths[i] = StepsTo(&node);
          --missing;
        }
      return missing == 0;
    });
    return lengths;
  }

  // The cells within a budget. Permissive ones include those one step beyond it, in order of discovery.
  template <class Cost>
  std::vector<HexPathNode> Spread(HexCoord origin, int range, const Cost& cost, bool uniformOnEntry, bool permissive) {
    Begin(origin);
    std::vector<Node*> reached;
    while (Node* node = Dequeue()) {
      if (!permissive && node->hex != origin) reached.push_back(node);
      if (node->PathCost() >= range) continue;
      Expand(*node, uniformOnEntry, [&](HexCoord next, int d) {
        uint32_t c = cost(node->AsPathNode(), next);
        if (c == 0) return;
        if (Node* known = Find(next)) {
          Reconsider(*known, *node, d - 3, c, false);
          return;
        }
        Node& made = Make(next, d - 3, c, node, 0);
        if (permissive) reached.push_back(&made);
        if (made.PathCost() < range) Enqueue(made);
      });
    }
    std::vector<HexPathNode> result;
    result.reserve(reached.size());
    for (Node* n : reached) result.push_back(n->AsPathNode());
    return result;
  }

 private:
  struct Node {
    HexCoord hex;
    int from = 0;
    uint32_t cost = 0, costHistory = 0, turnHistory = 0, heuristic = 0;
    bool turning = false;
    uint32_t slot = 0;
    uint64_t inserted = 0;
    uint64_t priority = 0;
    uint32_t stamp = 0;  // of the search that has reached it
    int PathCost() const { return int(cost + costHistory); }
    void Weigh() {
      priority = uint64_t(uint32_t(cost + costHistory + heuristic)) << 32 | (turnHistory + (turning ? 1 : 0));
    }
    HexPathNode AsPathNode() const { return {hex, PathCost(), from}; }
    void AssignAncestor(const Node& ancestor, int direction);
  };

  struct Entry {
    uint32_t stamp = 0;
    Node* node = nullptr;
  };

  template <class Visit>
  void Expand(const Node& node, bool uniformOnEntry, Visit visit) {
    bool isOrigin = &node == origin_;
    int first = isOrigin ? 0 : node.from + (uniformOnEntry ? 2 : 1);
    int last = isOrigin ? 5 : node.from + (uniformOnEntry ? 4 : 5);
    for (int d = first; d <= last; ++d) visit(node.hex.Neighbor(d), d);
  }
  // Cells in the order in which they are reached for good, until somebody has seen enough.
  template <class Cost, class Seen>
  void Explore(HexCoord origin, const Cost& cost, bool uniformOnEntry, Seen isEnough) {
    Begin(origin);
    while (Node* node = Dequeue()) {
      if (isEnough(*node)) return;
      Expand(*node, uniformOnEntry, [&](HexCoord next, int d) {
        uint32_t c = cost(node->AsPathNode(), next);
        if (c == 0) return;
        if (Node* known = Find(next))
          Reconsider(*known, *node, d - 3, c, true);
        else  // the estimate is the distance from the origin; ties depend on it
          Enqueue(Make(next, d - 3, c, node, uint32_t(HexCoord::Distance(next, origin))));
      });
    }
  }
  void Begin(HexCoord origin);
  Node* Near(HexCoord cell) {
    unsigned q = unsigned(cell.q - low_.q), r = unsigned(cell.r - low_.r);
    return q < unsigned(qLength_) && r < unsigned(rLength_) ? &near_[q * size_t(rLength_) + r] : nullptr;
  }
  Node* Find(HexCoord cell) {
    Node* near = Near(cell);
    return !near ? FindFar(cell) : near->stamp == stamp_ ? near : nullptr;
  }
  Node* FindFar(HexCoord cell);
  Node& MakeFar(HexCoord cell);
  Node& Make(HexCoord cell, int from, uint32_t cost, const Node* ancestor, uint32_t heuristic);
  void Reconsider(Node& known, const Node& ancestor, int from, uint32_t cost, bool requeue);
  std::vector<HexPathNode> Trace(const Node* terminus);
  int StepsTo(const Node* terminus);

  static bool Before(const Node& a, const Node& b) {
    return a.priority != b.priority ? a.priority < b.priority : a.inserted < b.inserted;
  }
  bool IsQueued(const Node& node) const { return node.slot < heap_.size() && heap_[node.slot] == &node; }
  void Enqueue(Node& node);
  Node* Dequeue();
  void Rise(Node& node);
  void Sink(Node& node);

  // The nodes of a search stay where they are. Each cell between the corners has its own; a table finds the others.
  std::vector<Node> near_;
  std::deque<Node> far_;
  size_t used_ = 0;  // of those
  std::vector<Entry> table_ = std::vector<Entry>(1024);
  const Node* origin_ = nullptr;
  HexCoord low_;
  int qLength_ = 0, rLength_ = 0;
  uint32_t stamp_ = 0;
  std::vector<Node*> heap_;
  uint64_t everEnqueued_ = 0;
};

}  // namespace Tavmoor::Hexagons

using Tavmoor::Hexagons::HexPathNode;
using Tavmoor::Hexagons::HexSearch;
