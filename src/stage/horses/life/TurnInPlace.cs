namespace Velmora.Stage;

/// <summary>Makes the horse lift its hooves while it is turned on the spot.</summary>
sealed class TurnInPlace : Component
{
    const float MinTurnRate = 10, StepTime = 0.2f;                                          // degrees per second; seconds

    static readonly Property turns = "Turns";

    Vector3 lastForward;
    float left;

    protected override void OnLateFrame()
    {
        var now = Node.Forward;
        bool isTurning = Vector3.Distance(now, lastForward) > MinTurnRate * MathF.PI / 180 * Time.Delta && lastForward != default;
        lastForward = now;
        left = isTurning ? StepTime : left - Time.Delta;
        Node.Get<Animator>()!.Set(turns, left > 0);
    }
}
