using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>The ridden horse's coin in the middle of its meter. It fades with the meter's own pictures.</summary>
sealed class PowerCoin : Component
{
    const float Size = 66;

    MeshRenderer coin = null!;
    PlayerContext? rider;
    VorelSprite? plate;
    bool hasPicture;

    protected override void OnFirstFrame()
    {
        plate = Node.Find<VorelSprite>();
        var meter = Node.FindUp<PowerupUIController>();
        rider = Node.Everywhere<PlayerContext>().FirstOrDefault(it => it.m_PowerupUI == meter);
        coin = new Node("Coin", Node) { LocalPosition = V(0, 0, -2), LocalScale = V(Size, Size, 1), Layer = Node.Layer }.Add<MeshRenderer>();
        coin.Mesh = Mesh.Quad;
        coin.SharedMaterial = new Material(Shader.Find("sprite")!) { Name = "Coin" };
        coin.Enabled = false;
    }

    protected override void OnFrame()
    {
        if (!hasPicture) Paint();
        if (plate == null) return;
        var ink = coin.SharedMaterial!.Color("_Color");
        if (ink.A != plate.Alpha) coin.SharedMaterial.Set("_Color", ink with { A = plate.Alpha });
    }

    // The ride is chosen after the scene has been built.
    void Paint()
    {
        if (rider == null || rider.RideDefinition is not { } ride) return;
        string horse = Vorel.Extensions.EnumExtensions.EnumToAssetName(ride.CharacterId.Value);
        coin.SharedMaterial!.Set("_MainTex", Resources.Load<Texture>(string.Format(PowerupItemGenerator.POWER_UP_TEXTURE_PATH, horse)));
        coin.Enabled = hasPicture = true;
    }
}
