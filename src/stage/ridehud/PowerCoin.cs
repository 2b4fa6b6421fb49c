using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>The ridden horse's coin in the middle of the power meter. It fades with the sprites of the meter.</summary>
sealed class PowerCoin : Component
{
    const float Size = 60, FlightTime = 0.6f, FlightSize = 2.4f;

    [Stored] public MeshRenderer Coin = null!;
    PlayerContext? rider;
    VorelSprite? plate;
    bool hasTexture, wasActive;
    float flightElapsed = FlightTime;
    Vector3 start;

    // Created with the meter, so that the light of a portal washes over it like the rest of the HUD.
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
        rider = Node.FindEverywhere<PlayerContext>().FirstOrDefault(it => it.m_PowerupUI == meter);
    }

    protected override void OnFrame()
    {
        if (!hasTexture) LoadTexture();
        if (plate == null) return;
        Fly();
        float alpha = (flightElapsed < FlightTime ? 1 : plate.Alpha) * plate.MeshRenderer.SharedMaterial!.Tint.A;  // the meter fades as a ride ends
        var color = Coin.SharedMaterial!.Tint;
        if (color.A != alpha) Coin.SharedMaterial!.Tint = color with { A = alpha };
    }

    // Flies the coin from the horse to the meter when a power starts.
    void Fly()
    {
        bool isActive = hasTexture && rider!.IsPowerupActive;
        if (isActive && !wasActive && MeterHelper.TryWorldToGui(rider!.Node.Position + V(0, 1.5f, 0), out start)) flightElapsed = 0;
        wasActive = isActive;
        if (flightElapsed >= FlightTime) return;
        flightElapsed += Time.Delta;
        float t = SmoothStep(0, FlightTime, flightElapsed);
        Vector3 target = Node.ToWorld(V(0, 0, -2));
        Coin.Node.Position = flightElapsed < FlightTime ? Vector3.Lerp(start with { Z = target.Z }, target, t) + V(0, 90 * MathF.Sin(t * MathF.PI), 0) : target;
        Coin.Node.LocalScale = new Vector3(Size, Size, 1) * Mix(FlightSize, 1, t);
    }

    // The ride is chosen after the scene has been built.
    void LoadTexture()
    {
        if (rider == null || rider.RideDefinition is not { } ride) return;
        string horse = Vorel.Extensions.EnumExtensions.EnumToAssetName(ride.CharacterId.Value);
        Coin.SharedMaterial!.Texture = Resources.LoadRequired<Texture>(string.Format(PowerupItemGenerator.POWER_UP_TEXTURE_PATH, horse));
        Coin.Enabled = hasTexture = true;
    }
}
