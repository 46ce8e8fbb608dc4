#pragma once
#include <sys/resource.h>

#include <csignal>

// As long as this object exists, no file can get larger than `room` bytes, as on a full disk.
class FullDisk {
 public:
  explicit FullDisk(rlim_t room = 0) {
    std::signal(SIGXFSZ, SIG_IGN);
    ::getrlimit(RLIMIT_FSIZE, &before);
    rlimit little{room, before.rlim_max};
    ::setrlimit(RLIMIT_FSIZE, &little);
  }
  ~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &before); }
  FullDisk(const FullDisk&) = delete;

 private:
  rlimit before;
};
