/*
 * Keeps a sign above an enemy's figure on the conquest map. Initialize binds it to a tile and a
 * camera and sets the marks that come from the enemy's row, while Refresh updates the stars and
 * the erosion label from the player's record and the map. LateUpdate calls Place, which follows
 * the figure and removes the sign when the figure is gone.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The sign over an enemy: what she is, whose team she belongs to, and the stars of a fight that wasn't perfect.</summary>
public sealed class HexaUIConquestUnitInfo : Behaviour
{
    /// <summary>
    /// Measured in the figure's own space, as Place turns it into a world position through the
    /// figure's transform.
    /// </summary>
    private static readonly Vector3 height = new(0, 1.25f, 0);

    [Bind] public Flow rows = null!;
    [Bind] public SceneObject Leader = null!, Boss = null!, BattleStarRoot = null!, TeamNum = null!, ScenarioIcon = null!, ErosionUnableLabel = null!;
    [Bind] public SceneObject[] BattleStars = [];
    [Bind] public Label levelLabel = null!, teamLabel = null!;

    private ConquestTileVisual? center;
    private ConquestUnitVisual? unit;
    private Camera? camera;

    protected override LateStage LateStage => LateStage.Followers;

    public void Initialize(ConquestTileVisual tile, Camera stageCamera)
    {
        center = tile;
        // The tile must already have its figure, because the level is read from it right away.
        unit = tile.UnitVisual;
        camera = stageCamera;
        levelLabel.Text = UIService.GetParcelLevelText(unit!.Data.ConquestUnitExcel.RecommandLevel);
        // The flood doesn't change whose land it was.
        var row = (tile.Data.HasErosionEnemy ? tile.Data.OriginalUnit : null)?.ConquestUnitExcel ?? unit.Data.ConquestUnitExcel;
        // On an eroded tile these marks come from the original unit, if there is one, while the
        // level above belongs to the enemy standing there now.
        Leader.SetActive(row.EnemyType == ConquestEnemyType.MiddleBoss);
        Boss.SetActive(row.EnemyType == ConquestEnemyType.Boss);
        TeamNum.SetActive(row.Team != ConquestTeamType.None && row.EnemyType != ConquestEnemyType.Challenge);
        teamLabel.Text = $"{(int)row.Team}";
        ScenarioIcon.SetActive(row.EnterScenarioGroupId > 0 && row.EnemyType != ConquestEnemyType.Challenge);
        Place();
    }

    /// <summary>After each change of the land.</summary>
    public void Refresh(ConquestTileMapVisual map)
    {
        if (center == null)
            return;
        var record = ZorvAccount.Instance.ConquestContentObject.GetTileDB(center.Data.TileUniqueId);
        // Stars show only between one and two earned; without a record, or with all three, the row
        // is hidden.
        BattleStarRoot.SetActive(record is { IsAnyStarClear: true, IsThreeStarClear: false });
        // A star that the record has no flag for counts as not earned.
        for (var i = 0; i < BattleStars.Length; i++)
            BattleStars[i].SetActive(record?.StarFlags.ElementAtOrDefault(i) == true);
        ErosionUnableLabel.SetActive(center.Data.HasErosionEnemy && !map.IsReachable(center.Data));
        rows.Arrange();
    }

    protected override void LateUpdate() => Place();

    /// <summary>The sign goes with its figure, and hides in the same fog.</summary>
    private void Place()
    {
        // This also holds before Initialize, so a sign must be initialized before its first
        // LateUpdate or it destroys itself.
        if (unit == null || !unit.Alive())
        {
            Destroy(SceneObject);
            return;
        }
        // A hidden figure sends the sign far out of view instead of switching it off, so a later
        // LateUpdate can bring it back.
        var place = unit.SceneObject.ActiveInHierarchy && camera != null ? UIService.WorldToUIPoint(unit.Transform.ToWorld(height), camera)
            : new Vector3(0, 100_000, 0);
        if (place != Transform.Position)
            Transform.Position = place;
    }
}
