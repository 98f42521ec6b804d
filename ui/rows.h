// Short lists whose rows are copies of a template. It is the only child of its list, stays hidden, and its copies are
// used again; a layout on the list places them.
//
//   FillRows<MailGiftCtrl>(*copygift, gifts.size(), [&](size_t i, MailGiftCtrl& row) { row.Init(gifts[i]); });
//
// Long ones scroll: infinity_scroll_group.h.
#pragma once

#include "engine/object.h"

template <class T, class Fill>
void FillRows(engine::Object& copy, size_t count, const Fill& fill) {
  engine::Object& list = *copy.Parent();
  copy.SetActive(false);
  while (list.Children().size() < count + 1) engine::Clone(copy, &list);
  for (size_t i = 0; i + 1 < list.Children().size(); ++i) {
    engine::Object& row = *list.Children()[i + 1];
    row.SetActive(i < count);
    if (i < count) fill(i, *row.Get<T>());
  }
}
