#pragma once

/** How a card or its reader took a command; the card screens show the numbers. */
enum tCardResult : int {
  kCardOk = 0,
  kCardNoData = 1,
  kCardDataError = 3,
  kCardBadToken = 4,
  kCardIdle = 6,  // not through with its power-up
  kCardParameterError = 7,
  kCardAddressError = 8,
  kCardEraseSequenceError = 9,
  kCardCommandCrcError = 10,
  kCardIllegalCommand = 11,
  kCardEraseReset = 12,
  kCardBusy = 13,
  kCardNoAnswer = 14,
  kCardPortClosed = 15,
  kCardProtectedEraseSkipped = 16,
  kCardGeneralError = 17,
  kCardControllerError = 18,
  kCardEccFailed = 19,
  kCardWriteProtected = 20,
  kCardEraseParameterError = 21,
  kCardOutOfRange = 22,
  kCardBadBusWidth = 24,
  kCardResponseTimeout = 25,
  kCardFifoError = 26,
  kCardRetriesExhausted = 27,
};
