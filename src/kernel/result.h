#pragma once

/** What mailboxes, requests and proxies answer. */
enum tKernelResult : int {
  kDone = 0,
  kNoSuchMailbox = 10000,
  kMailboxFull = 10001,
  kTimedOut = 10002,
  kNothingQueued = 10100,
  kNoReplyAddress = 10201,
  kWrongReply = 10300,
};

/** Time-outs are milliseconds, counted in whole ticks of 100 ms (at least one). */
constexpr int kWaitForever = -1;
constexpr int kUsualTimeout = 12000;
