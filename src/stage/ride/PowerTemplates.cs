namespace Velmora.Stage;

/// The ten powers, each found by its name.
sealed class PowerTemplates : StageModule
{
    public override void Register(Catalogue c)
    {
        foreach (string power in Herd.All.Select(horse => horse.Power).Distinct())
            c.Template("Prefabs/Powerups/" + power, () =>
            {
                var root = new Node(power);
                root.Add<PowerupContext>().m_PowerupId = power;
                return root;
            });
    }
}
