using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.Legacy.Views;

namespace Velmora.Stage;

/// <summary>One box for each digit of the answer. The verdict replaces them.</summary>
sealed class DigitBoxes : Component
{
    const float BelowCodeY = -62, AloneY = -6;

    [Stored] public NumberAgeGateView View = null!;
    [Stored] public WorldText Question = null!;
    [Stored] public List<WorldText> Digits = [];
    string? shownText, shownCode;

    protected override void OnLateFrame()
    {
        if (View is not { AgeGate: { Challenge: { } challenge } gate, InputText: { } label, CodeText: { } code }) return;
        if (ReferenceEquals(label.Text, shownText) && ReferenceEquals(code.Text, shownCode)) return;
        (shownText, shownCode) = (label.Text, code.Text);

        bool isAlone = shownCode == "", isTyped = shownText == gate.GetUserInput() || shownText == gate.GetLocalizedUserInput();
        Question.Color = ToColor(Hex(isAlone ? Paints.TextColor : Styles.Quiet));
        label.Enabled = !isTyped;
        label.Node.LocalPosition = label.Node.LocalPosition with { Y = isAlone ? AloneY : BelowCodeY };
        int count = challenge is MixedAudienceChallenge ? NumberAgeGateView.AgeDigits : AgeGateLayout.DigitCount(challenge);
        for (int i = 0; i < Digits.Count; i++)
        {
            var box = Digits[i].Node.Parent!;
            box.Active = isTyped && i < count;
            box.LocalPosition = box.LocalPosition with { Y = label.Node.LocalPosition.Y };
            Digits[i].Text = isTyped && i < shownText.Length ? shownText[i].ToString() : "";
        }
    }
}
