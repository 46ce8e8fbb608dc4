#pragma once

namespace Tavi {

// The rules for a text that the player enters. These classes only state them: the caller checks the text.
class IInputValidator {
 public:
  virtual ~IInputValidator() = default;
};

struct InputValidatorMinMaxLength : IInputValidator {
  InputValidatorMinMaxLength(int minLength, int maxLength) : minLength(minLength), maxLength(maxLength) {}
  int minLength, maxLength;
};
struct InputValidatorNameEN : InputValidatorMinMaxLength {
  using InputValidatorMinMaxLength::InputValidatorMinMaxLength;
};
struct InputValidatorNameKO : InputValidatorMinMaxLength {
  using InputValidatorMinMaxLength::InputValidatorMinMaxLength;
};

}  // namespace Tavi
