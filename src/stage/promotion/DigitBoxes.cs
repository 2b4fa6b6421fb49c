using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.Legacy.Views;

namespace Velmora.Stage;

/// <summary>One box for each digit of the answer. A verdict stands in their place.</summary>
sealed class DigitBoxes : Component
{
    const float Below = -62, Alone = -6;

    [Stored] public NumberAgeGateView View = null!;
    [Stored] public WorldText Question = null!;
    [Stored] public List<WorldText> Digits = [];
    string? shown, asked;

    protected override void OnLateFrame()
    {
        if (View is not { AgeGate: { Challenge: { } challenge } gate, InputText: { } words, CodeText: { } code }) return;
        if (ReferenceEquals(words.Text, shown) && ReferenceEquals(code.Text, asked)) return;
        (shown, asked) = (words.Text, code.Text);

        bool isAlone = asked == "", isTyped = shown == gate.GetUserInput() || shown == gate.GetLocalizedUserInput();
        Question.Color = Ink(Hex(isAlone ? Brush.Letters : Styles.Quiet));
        words.Enabled = !isTyped;
        words.Node.LocalPosition = words.Node.LocalPosition with { Y = isAlone ? Alone : Below };
        int count = challenge is MixedAudienceChallenge ? NumberAgeGateView.AgeDigits : GateLook.DigitsOf(challenge);
        for (int i = 0; i < Digits.Count; i++)
        {
            var box = Digits[i].Node.Parent!;
            box.Active = isTyped && i < count;
            box.LocalPosition = box.LocalPosition with { Y = words.Node.LocalPosition.Y };
            Digits[i].Text = isTyped && i < shown.Length ? shown[i].ToString() : "";
        }
    }
}
