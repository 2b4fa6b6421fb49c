namespace Velmora.Stage;

/// <summary>Who is turned on the spot lifts its hooves meanwhile.</summary>
sealed class HorseSteps : Component
{
    const float Least = 10, LastStep = 0.2f;                                                // degrees a second; seconds

    static readonly Property turns = "Turns";

    Vector3 ahead;
    float left;

    protected override void OnLateFrame()
    {
        var now = Node.Forward;
        bool isTurning = Vector3.Distance(now, ahead) > Least * MathF.PI / 180 * Time.Delta && ahead != default;
        ahead = now;
        left = isTurning ? LastStep : left - Time.Delta;
        Node.Get<Animator>()!.Set(turns, left > 0);
    }
}
