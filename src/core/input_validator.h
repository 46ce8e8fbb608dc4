#pragma once

namespace Tavi {

// What a text must be. The records say it; whoever takes the text checks.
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
