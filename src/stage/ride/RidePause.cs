namespace Velmora.Stage;

/// <summary>The pause button, and the countdown before the ride continues.</summary>
static class RidePause
{
    const int Height = 116, OutlineColor = 0xB03A6A;         // above the horse, below the hearts

    public static GameScenePause Make(Node ui, RideRider rider, RideHud hud, RideCameraRig rig)
    {
        var root = new Node("Pause", ui);
        var it = root.Add<GameScenePause>();
        it.m_Player = rider.Controller;
        it.m_Screenshot = rig.Camera.Node.Add<CameraScreenshot>();
        it.m_Screenshot.m_Camera = rig.Camera;
        it.m_PauseButton = Ui.CornerButton(root, "PauseButton", "Pause", 0, Vorel.TouchInput.TouchPriority.High);
        it.m_CountdownNumber = UiEffects.OutlinedText(Ui.Label(root, "CountdownNumber", "3", 0, Height, 300, 200, 84, 0xFFF6DC).Node, OutlineColor);
        it.m_CountdownText = UiEffects.OutlinedText(Ui.LocalizedLabel(root, "CountdownText", "COUNTDOWN_GO", 0, Height, 600, 200, 110, 0xFFE27A)
            .Node, OutlineColor);
        CountdownFlower.Make(it);
        (it.m_NumberSFX, it.m_GoSFX) = (Sounds.Effect("Ride_Count"), Sounds.Effect("Ride_Go"));
        it.m_PetalMeter = hud.PetalMeter;
        it.m_PowerUpMeter = hud.PowerMeter;
        it.m_EmberUI = hud.Embers;
        return it;
    }
}
