/*
 * Holds the nodes of a path search and the queue that orders them. Nodes within the bounds lie in
 * a grid, others in a pool found through a hash table, and a stamp tells those of the current
 * search from older ones. Begin starts a search, Dequeue yields the next node, Make and Reconsider
 * enter or improve its neighbours, and Trace reads the path back.
 */
#include "rules/fight/hex/HexSearch.h"

namespace Tavmoor::Hexagons {

void HexSearch::Node::AssignAncestor(const Node& ancestor, int direction) {
  // A node's own cost is kept apart from the sum of the way before it, so Reconsider can replace
  // both.
  costHistory = ancestor.cost + ancestor.costHistory;
  turnHistory = ancestor.turnHistory + (ancestor.turning ? 2 : 0);
  turning = direction != ancestor.from;
}

void HexSearch::SetBounds(HexCoord low, HexCoord high) {
  low_ = low;
  qLength_ = high.q - low.q + 1;
  rLength_ = high.r - low.r + 1;
  // This drops the old grid's nodes, to which the queue and origin_ may still point, so Begin has
  // to follow.
  near_.assign(size_t(qLength_) * rLength_, Node());
}

void HexSearch::Begin(HexCoord origin) {
  used_ = 0;
  heap_.clear();
  everEnqueued_ = 0;
  // A new stamp outdates all former nodes without clearing them. When it wraps to 0, old stamps
  // could match again, so everything is reset.
  if (++stamp_ == 0) {
    std::fill(table_.begin(), table_.end(), Entry());
    std::fill(near_.begin(), near_.end(), Node());
    stamp_ = 1;
  }
  Node& first = Make(origin, 3, 0, nullptr, 0);
  origin_ = &first;
  Enqueue(first);
}

HexSearch::Node* HexSearch::FindFar(HexCoord cell) {
  size_t mask = table_.size() - 1;
  for (size_t i = std::hash<HexCoord>()(cell) & mask;; i = (i + 1) & mask) {
    const Entry& e = table_[i];
    // An entry of another stamp counts as empty and ends the probing. MakeFar leaves at least half
    // the table empty, so the loop ends.
    if (e.stamp != stamp_) return nullptr;
    if (e.node->hex == cell) return e.node;
  }
}

HexSearch::Node& HexSearch::Make(HexCoord cell, int from, uint32_t cost, const Node* ancestor, uint32_t heuristic) {
  // The cell must not have a node in this search yet: a second far entry would lie behind the
  // first and not be found.
  Node* near = Near(cell);
  Node& node = near ? *near : MakeFar(cell);
  node.hex = cell;
  node.from = from;
  node.cost = cost;
  node.heuristic = heuristic;
  node.costHistory = node.turnHistory = 0;
  node.turning = false;
  node.slot = UINT32_MAX;
  node.stamp = stamp_;
  if (ancestor) node.AssignAncestor(*ancestor, from);
  node.Weigh();
  return node;
}

HexSearch::Node& HexSearch::MakeFar(HexCoord cell) {
  if (used_ == far_.size()) far_.emplace_back();
  Node& node = far_[used_++];
  // A table of 16 doubles at the ninth node, and doubling keeps the mask valid if the size is a
  // power of two. The newest node is left out of the refill, as its hex is not set yet.
  if (used_ * 2 > table_.size()) {
    table_.assign(table_.size() * 2, Entry());
    for (size_t i = 0; i + 1 < used_; ++i) {
      size_t mask = table_.size() - 1, at = std::hash<HexCoord>()(far_[i].hex) & mask;
      while (table_[at].stamp == stamp_) at = (at + 1) & mask;
      table_[at] = {stamp_, &far_[i]};
    }
  }
  size_t mask = table_.size() - 1, at = std::hash<HexCoord>()(cell) & mask;
  while (table_[at].stamp == stamp_) at = (at + 1) & mask;
  table_[at] = {stamp_, &node};
  return node;
}

// A better way to a cell that is known already, even to one that was taken from the queue.
void HexSearch::Reconsider(Node& known, const Node& ancestor, int from, uint32_t cost, bool requeue) {
  // Cost fills the upper half, so turns only decide between equal costs: a turn counts 2 once
  // passed and 1 at the node itself. An equal candidate changes nothing.
  uint64_t candidate = (uint64_t(uint32_t(cost + known.heuristic + ancestor.cost + ancestor.costHistory)) << 32) +
                       ancestor.turnHistory + (ancestor.turning ? 2 : 0) + (from != ancestor.from ? 1 : 0);
  if (candidate >= known.priority) return;
  known.from = from;
  known.cost = cost;
  known.AssignAncestor(ancestor, from);
  known.Weigh();
  // The priority has only fallen, so a queued node can rise but need not sink.
  if (IsQueued(known))
    Rise(known);
  else if (requeue)
    Enqueue(known);
}

std::vector<HexPathNode> HexSearch::Trace(const Node* node) {
  std::vector<HexPathNode> path;
  // from points back to the ancestor. The origin is left out, so its own path is empty.
  for (; node != origin_; node = Find(node->hex.Neighbor(node->from))) path.push_back(node->AsPathNode());
  std::reverse(path.begin(), path.end());
  return path;
}

int HexSearch::StepsTo(const Node* node) {
  int steps = 0;
  for (; node != origin_; node = Find(node->hex.Neighbor(node->from))) ++steps;
  return steps;
}

void HexSearch::Enqueue(Node& node) {
  node.slot = uint32_t(heap_.size());
  node.inserted = everEnqueued_++;
  heap_.push_back(&node);
  Rise(node);
}

HexSearch::Node* HexSearch::Dequeue() {
  if (heap_.empty()) return nullptr;
  Node* first = heap_.front();
  Node* last = heap_.back();
  heap_.pop_back();
  // With a single node the heap is empty by now and has no root to refill.
  if (last != first) {
    last->slot = 0;
    heap_[0] = last;
    Sink(*last);
  }
  first->slot = UINT32_MAX;
  return first;
}

void HexSearch::Rise(Node& node) {
  while (node.slot > 0) {
    Node* parent = heap_[(node.slot - 1) / 2];
    if (!Before(node, *parent)) break;
    // Pointer and slot are swapped together, as a node's slot has to be its index in the heap.
    std::swap(heap_[node.slot], heap_[parent->slot]);
    std::swap(node.slot, parent->slot);
  }
}

void HexSearch::Sink(Node& node) {
  for (;;) {
    Node* best = &node;
    // Picks the better of up to two children, so the one that moves up also precedes its sibling.
    for (size_t child = 2 * size_t(node.slot) + 1; child <= 2 * size_t(node.slot) + 2 && child < heap_.size(); ++child)
      if (Before(*heap_[child], *best)) best = heap_[child];
    if (best == &node) return;
    std::swap(heap_[node.slot], heap_[best->slot]);
    std::swap(node.slot, best->slot);
  }
}

}  // namespace Tavmoor::Hexagons
