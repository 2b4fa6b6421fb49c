using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>The ridden horse's coin in the middle of its meter. It fades with the meter's own pictures.</summary>
sealed class PowerCoin : Component
{
    const float Size = 60, FlightTime = 0.6f, FlightSize = 2.4f;

    [Stored] public MeshRenderer Coin = null!;
    PlayerContext? rider;
    VorelSprite? plate;
    bool hasPicture, wasActive;
    float flown = FlightTime;
    Vector3 start;

    // Made with the meter, so that the light of a gate washes it away like all the rest.
    public static void Make(Node face)
    {
        var it = face.Add<PowerCoin>();
        it.Coin = Ui.Quad(new("Coin", face) { LocalPosition = V(0, 0, -2), LocalScale = V(Size, Size, 1) });
        it.Coin.Enabled = false;
    }

    protected override void OnFirstFrame()
    {
        plate = Node.Find<VorelSprite>();
        var meter = Node.FindUp<PowerupUIController>();
        rider = Node.Everywhere<PlayerContext>().FirstOrDefault(it => it.m_PowerupUI == meter);
    }

    protected override void OnFrame()
    {
        if (!hasPicture) Paint();
        if (plate == null) return;
        Fly();
        float alpha = (flown < FlightTime ? 1 : plate.Alpha) * plate.MeshRenderer.SharedMaterial!.Tint.A;   // at a ride's end the whole meter leaves
        var ink = Coin.SharedMaterial!.Tint;
        if (ink.A != alpha) Coin.SharedMaterial!.Tint = ink with { A = alpha };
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
        Coin.Node.Position = flown < FlightTime ? Vector3.Lerp(start with { Z = home.Z }, home, t) + V(0, 90 * MathF.Sin(t * MathF.PI), 0) : home;
        Coin.Node.LocalScale = new Vector3(Size, Size, 1) * Mix(FlightSize, 1, t);
    }

    // The ride is chosen after the scene has been built.
    void Paint()
    {
        if (rider == null || rider.RideDefinition is not { } ride) return;
        string horse = Vorel.Extensions.EnumExtensions.EnumToAssetName(ride.CharacterId.Value);
        Coin.SharedMaterial!.Picture = Resources.Need<Texture>(string.Format(PowerupItemGenerator.POWER_UP_TEXTURE_PATH, horse));
        Coin.Enabled = hasPicture = true;
    }
}
