using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>The ridden horse's coin in the middle of its meter. It fades with the meter's own pictures.</summary>
sealed class PowerCoin : Component
{
    const float Size = 60, FlightTime = 0.6f, FlightSize = 2.4f;

    MeshRenderer coin = null!;
    PlayerContext? rider;
    VorelSprite? plate;
    bool hasPicture, wasActive;
    float flown = FlightTime;
    Vector3 start;

    protected override void OnFirstFrame()
    {
        plate = Node.Find<VorelSprite>();
        var meter = Node.FindUp<PowerupUIController>();
        rider = Node.Everywhere<PlayerContext>().FirstOrDefault(it => it.m_PowerupUI == meter);
        coin = Ui.Quad(new("Coin", Node) { LocalPosition = V(0, 0, -2), LocalScale = V(Size, Size, 1), Layer = Node.Layer });
        coin.Enabled = false;
    }

    protected override void OnFrame()
    {
        if (!hasPicture) Paint();
        if (plate == null) return;
        Fly();
        float alpha = flown < FlightTime ? 1 : plate.Alpha;
        var ink = coin.SharedMaterial!.Color("_Color");
        if (ink.A != alpha) coin.SharedMaterial!.Set("_Color", ink with { A = alpha });
    }

    // What the horse has caught flies to its ring.
    void Fly()
    {
        bool isActive = hasPicture && rider!.IsPowerupActive;
        if (isActive && !wasActive && MeterHelp.TryFindOnScreen(rider!.Node.Position + V(0, 1.5f, 0), out start)) flown = 0;
        wasActive = isActive;
        if (flown >= FlightTime) return;
        flown += Time.Delta;
        float t = Smooth(0, FlightTime, flown);
        Vector3 home = Node.ToWorld(V(0, 0, -2));
        coin.Node.Position = flown < FlightTime ? Vector3.Lerp(start with { Z = home.Z }, home, t) + V(0, 90 * MathF.Sin(t * MathF.PI), 0) : home;
        coin.Node.LocalScale = new Vector3(Size, Size, 1) * Mix(FlightSize, 1, t);
    }

    // The ride is chosen after the scene has been built.
    void Paint()
    {
        if (rider == null || rider.RideDefinition is not { } ride) return;
        string horse = Vorel.Extensions.EnumExtensions.EnumToAssetName(ride.CharacterId.Value);
        coin.SharedMaterial!.Set("_MainTex", Resources.Need<Texture>(string.Format(PowerupItemGenerator.POWER_UP_TEXTURE_PATH, horse)));
        coin.Enabled = hasPicture = true;
    }
}
