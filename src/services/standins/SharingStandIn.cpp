/*
 * Turns sharing, mail and links into addresses and raises onOpen with them at once. Only Share has
 * a reply, which comes later through the queue and does not say whether the address was opened.
 */
#include "services/standins/SharingStandIn.h"

#include <filesystem>

namespace {
std::string InAddress(std::string_view text) {
  std::string out;
  // Goes byte by byte, unsigned so that isalnum and the shift get 0 to 255: a space becomes %20,
  // and "é" in UTF-8 becomes %C3%A9.
  for (unsigned char c : text) {
    if (std::isalnum(c) || c == '-' || c == '.' || c == '_' || c == '@') {
      out += char(c);
    } else {
      out += '%';
      out += "0123456789ABCDEF"[c >> 4];
      out += "0123456789ABCDEF"[c & 15];
    }
  }
  return out;
}
}  // namespace

void SharingStandIn::Share(std::string text, std::string picturePath, Reply<bool> shared) {
  WriteDown("Share", picturePath.empty() ? text : text + " [" + picturePath + "]");
  // A desktop has no list of friends: the picture is shown, to be taken from there, and a text becomes a mail.
  onOpen.Raise(picturePath.empty() ? "mailto:?body=" + InAddress(text)
                                   : "file://" + std::filesystem::absolute(picturePath).string());
  Answer([shared](bool works) { shared(works); });
}

void SharingStandIn::Mail(std::string to, std::string subject, std::string body) {
  WriteDown("Mail", to + ": " + subject);
  onOpen.Raise("mailto:" + InAddress(to) + "?subject=" + InAddress(subject) + "&body=" + InAddress(body));
}

bool SharingStandIn::OpenLink(std::string address) {
  WriteDown("OpenLink", address);
  // The match is case-sensitive, and a refused address has already been written down.
  if (!address.starts_with("https://") && !address.starts_with("http://") && !address.starts_with("mailto:"))
    return false;
  onOpen.Raise(address);
  return true;
}
