namespace Velmora.Stage;

/// <summary>Makes the horse lift its hooves while it is turned on the spot.</summary>
sealed class TurnInPlace : Component
{
    const float MinTurnRate = 10, StepTime = 0.2f;                                          // degrees per second; seconds

    static readonly Property turns = "Turns";

    Vector3 lastForward;
    float stepTimeLeft;

    protected override void OnLateFrame()
    {
        var forward = Node.Forward;
        bool isTurning = Vector3.Distance(forward, lastForward) > MinTurnRate * MathF.PI / 180 * Time.Delta && lastForward != default;
        lastForward = forward;
        stepTimeLeft = isTurning ? StepTime : stepTimeLeft - Time.Delta;
        Node.Get<Animator>()!.Set(turns, stepTimeLeft > 0);
    }
}
