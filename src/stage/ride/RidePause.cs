namespace Velmora.Stage;

/// <summary>The pause button, and the numbers that count down to the road.</summary>
static class RidePause
{
    const int Height = 116, Rim = 0xB03A6A;                  // above the horse, below the hearts

    public static GameScenePause Make(Node signs, RideRider rider, RideMeters meters, RideEye eye)
    {
        var root = new Node("Pause", signs);
        var it = root.Add<GameScenePause>();
        it.m_Player = rider.Controller;
        it.m_Screenshot = eye.Camera.Node.Add<CameraScreenshot>();
        it.m_Screenshot.m_Camera = eye.Camera;
        it.m_PauseButton = Ui.Corner(root, "PauseButton", "Pause", 0, Vorel.TouchInput.TouchPriority.High);
        it.m_CountdownNumber = Signs.Rimmed(Ui.Label(root, "CountdownNumber", "3", 0, Height, 300, 200, 84, 0xFFF6DC).Node, Rim);
        it.m_CountdownText = Signs.Rimmed(Ui.Localized(root, "CountdownText", "COUNTDOWN_GO", 0, Height, 600, 200, 110, 0xFFE27A)
            .Node, Rim);
        CountdownFlower.Make(it);
        (it.m_NumberSFX, it.m_GoSFX) = (Sounds.Of("Ride_Count"), Sounds.Of("Ride_Go"));
        it.m_PetalMeter = meters.PetalMeter;
        it.m_PowerUpMeter = meters.PowerMeter;
        it.m_EmberUI = meters.Embers;
        return it;
    }
}
