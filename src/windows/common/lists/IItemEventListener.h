#pragma once

// An entry of a list that controls on it can open, close and choose.
class IItemEventListener {
 public:
  virtual ~IItemEventListener() = default;
  virtual int Index() const = 0;
  virtual bool IsSelected() const = 0;
  virtual void ToggleExpanded() = 0;
  virtual void ToggleSelected() = 0;
};
