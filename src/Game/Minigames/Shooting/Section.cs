/*
 * Runs one street of the game from its layout to its exits. A Section registers itself with the
 * manager, then a layout is selected, LoadObstacle shows it, Load brings the player and wave 0,
 * and StartSection sets them going. Spawn points load fighters and report back through callbacks.
 * Each enemy's removal may empty the list, which calls the next wave or ends the section; the end
 * means victory, or an upgrade and then open exits. Release puts away the shots and the layout.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>A section is left: its enemies go with it.</summary>
public sealed class OnSectionEnd(int sectionIndex) : BaseMessage
{
    public int SectionIndex { get; } = sectionIndex;
}

/// <summary>One of a section's layouts. Its spawn points, exits and obstacles lie below it.</summary>
public sealed class SectionGroup : Behaviour
{
    /// <summary>
    /// Must be unique within its section, or the section isn't registered. 0 is what
    /// PickSectionGroup returns for no group.
    /// </summary>
    public long GroupId { get; set; }

    /// <summary>The layout's weight in the draw.</summary>
    public int Probability { get; set; }
}

/// <summary>
/// One street. Enemies come in waves; when the last one has fallen the player takes an upgrade and the exits open. The name of its object
/// is its number.
/// </summary>
public sealed class Section : Behaviour
{
    private SectionGroup[] sectionGroup = [];
    private SectionGroup? selectedGroup;
    /// <summary>
    /// Set by the first EndSection, so that victory or the upgrade comes once for each selected
    /// layout.
    /// </summary>
    private bool isOver;

    public int SectionIndex { get; private set; }

    public PlayerSpawnPoint? PlayerSpawnPoint { get; private set; }

    /// <summary>
    /// The wave that comes next, not the one on the field: it is 1 as soon as wave 0 has been asked
    /// for.
    /// </summary>
    public int NextSpawnGroupId { get; private set; }

    /// <summary>By wave.</summary>
    public Dictionary<int, List<EnemySpawnPoint>> EnemySpawnPoints { get; } = [];

    public List<EndPoint> EndPoints { get; private set; } = [];

    public List<Character> Enemies { get; } = [];

    public List<ProjectileBase> Projectiles { get; } = [];

    public Vector3 CameraTopLimit { get; private set; }

    public Vector3 CameraBottomLimit { get; private set; }

    private static MGSManager Run => MGSManager.Instance;

    protected override void OnCreate()
    {
        // Only a name made of digits counts; signs and spaces are refused. A number already taken
        // leaves this section unregistered.
        if (!int.TryParse(Name, NumberStyles.None, CultureInfo.InvariantCulture, out var index) || Run.Sections.ContainsKey(index))
            return;
        SectionIndex = index;
        sectionGroup = [.. GetComponentsInChildren<SectionGroup>(includeInactive: true)];
        if (sectionGroup.DistinctBy(static group => group.GroupId).Count() < sectionGroup.Length)
            return;
        // Layouts stay hidden until one is drawn and LoadObstacle shows it, which is why their
        // points are searched for with includeInactive.
        foreach (var group in sectionGroup)
            group.SceneObject.SetActive(false);
        Run.Sections.Add(index, this);
        CameraTopLimit = Transform.Find("CameraTop")?.Position ?? default;
        CameraBottomLimit = Transform.Find("CameraBottom")?.Position ?? default;
    }

    /// <summary>One of those that no other section has drawn; 0 when there is none.</summary>
    public long PickSectionGroup(List<long> alreadySelected)
    {
        var left = Array.FindAll(sectionGroup, group => !alreadySelected.Contains(group.GroupId));
        var total = left.Sum(static group => group.Probability);
        if (total <= 0)
            return 0;
        var drawn = Run.Random.Next(0, total);
        // Takes weights off the drawn number until it falls below 0. With weights 30 and 70, a
        // draw of 25 gives -5 and the first group; 30 gives 0, then -70 and the second. A group of
        // weight 0 is never drawn.
        return SelectSectionGroup(left.First(group => (drawn -= group.Probability) < 0));
    }

    public long SelectSectionGroup(SectionGroup group)
    {
        // Everything left from an earlier selection is reset here, so the same section can be
        // played again from wave 0.
        selectedGroup = group;
        NextSpawnGroupId = 0;
        isOver = false;
        Enemies.Clear();
        Projectiles.Clear();
        EnemySpawnPoints.Clear();
        PlayerSpawnPoint = group.GetComponentsInChildren<PlayerSpawnPoint>(includeInactive: true).LastOrDefault();
        foreach (var wave in group.GetComponentsInChildren<EnemySpawnPoint>(includeInactive: true)
            .GroupBy(static point => point.SpawnGroupId))
            EnemySpawnPoints[wave.Key] = [.. wave];
        EndPoints = group.GetComponentsInChildren<EndPoint>(includeInactive: true);
        return group.GroupId;
    }

    public void LoadObstacle()
    {
        if (selectedGroup != null)
            selectedGroup.SceneObject.SetActive(true);
    }

    /// <summary>Brings the player and the first enemies; they stand still until `StartSection`.</summary>
    public IEnumerator Load()
    {
        if (PlayerSpawnPoint == null)
            yield break;
        // The player is loaded once in a run; later sections only move him to their spawn point.
        // If he can't be loaded, no enemies are brought either.
        if (Run.Player == null)
        {
            var arrival = new Answer<Character?>(done => PlayerSpawnPoint.Spawn(SectionIndex, done));
            yield return arrival;
            if (arrival.Value == null)
                yield break;
            Run.SetPlayer(arrival.Value);
        }
        else
        {
            Run.Player.Warp(PlayerSpawnPoint.Transform.Position);
        }
        Run.Player!.SectionIndex = SectionIndex;
        Run.Player.StateMachine!.IsStopped = true;
        // The call gets wave 0 and the counter moves on to 1. The routine waits until each enemy
        // of that wave has come or failed.
        yield return SpawnEnemy(NextSpawnGroupId++);
    }

    private IEnumerator SpawnEnemy(int wave)
    {
        if (!EnemySpawnPoints.TryGetValue(wave, out var points))
            yield break;
        // Each joins when he has come, not when the others have: a shot may fell him meanwhile.
        var arrivals = points.ConvertAll(point => new Answer<Character?>(done => point.Spawn(SectionIndex, enemy =>
        {
            Join(enemy, wave);
            done(enemy);
        })));
        foreach (var arrival in arrivals)
            yield return arrival;
        // The first wave stays stopped until StartSection; later ones are set going below after a
        // short wait, unless the run has ended meanwhile.
        if (wave == 0)
            yield break;
        yield return new WaitSeconds(ConstData.MiniGameShootingData.WaitTimeAfterSpawn);
        if (Run.IsEnded)
            yield break;
        foreach (var enemy in Enemies)
            enemy.StateMachine!.IsStopped = false;
        // None of them could be loaded.
        if (Enemies.Count == 0)
            EnemyAllDead();
    }

    private void Join(Character? enemy, int wave)
    {
        if (enemy == null)
            return;
        AddEntity(enemy);
        enemy.StateMachine!.IsStopped = true;
        if (wave > 0)
            Run.ProjectilePool.PlayAndPool(ConstData.MiniGameShootingData.SpawnEffectPath ?? "", enemy.Transform.Position,
                enemy.Transform.Forward);
    }

    public void StartSection()
    {
        foreach (var enemy in Enemies)
            enemy.StateMachine!.IsStopped = false;
        if (Run.Player?.StateMachine is CharacterStateMachine player)
            player.IsStopped = false;
        foreach (var exit in EndPoints)
            exit.StartSection();
        // A section without a first wave, or whose first wave failed to load, would otherwise wait
        // for a death that can't come.
        if (Enemies.Count == 0)
            EnemyAllDead();
    }

    public void AddEntity(Entity entity)
    {
        // Every Character is entered as an enemy, without a look at IsPlayer, so the player must
        // not be passed in here.
        if (entity is Character character)
            Enemies.Add(character);
        else if (entity is ProjectileBase projectile)
            Projectiles.Add(projectile);
    }

    public void RemoveEntity(Entity entity)
    {
        if (entity is ProjectileBase projectile)
            Projectiles.Remove(projectile);
        else if (entity is Character character && Enemies.Remove(character) && Enemies.Count == 0)
            EnemyAllDead();
    }

    private void EnemyAllDead()
    {
        // Waves must be numbered from 0 without gaps. With 0 and 1, the fall of wave 0 brings 1
        // and its fall ends the section; with 0 and 2, the section ends after 0.
        if (EnemySpawnPoints.ContainsKey(NextSpawnGroupId))
            Run.StartRoutine(SpawnEnemy(NextSpawnGroupId++));
        else
            EndSection();
    }

    private void EndSection()
    {
        if (isOver)
            return;
        isOver = true;
        // Without an exit or a section of the next number there is nowhere to go, so the run is
        // won.
        if (EndPoints.Count == 0 || !Run.Sections.ContainsKey(SectionIndex + 1))
        {
            Run.EndMiniGame(true);
            return;
        }
        ClearProjectiles();
        // The exits open in the callback, so the way on stays shut until the upgrade has been
        // dealt with.
        Run.OfferGeas(() =>
        {
            foreach (var exit in EndPoints)
                exit.Activate();
        });
    }

    private void ClearProjectiles()
    {
        // Going backwards keeps the index valid should an entry drop out on the way. Restore
        // doesn't remove entries, hence the Clear afterwards.
        for (var i = Projectiles.Count - 1; i >= 0; i--)
            Projectiles[i].Restore();
        Projectiles.Clear();
    }

    public void Release()
    {
        ClearProjectiles();
        MessagingSystem.Instance.TriggerMessage(new OnSectionEnd(SectionIndex));
        if (selectedGroup != null)
            selectedGroup.SceneObject.SetActive(false);
    }
}

/// <summary>Where a fighter comes from, and whither he looks.</summary>
public abstract class SpawnPoint : Behaviour
{
    private const float Reach = 1;

    /// <summary>`onLoaded` gets null when his figure doesn't load.</summary>
    public abstract void Spawn(int section, Action<Character?> onLoaded);

    protected void Spawn(int section, long characterId, bool isPlayer, Action<Character?> onLoaded)
    {
        if (!MiniGameShootingData.Load().TryGetCharacterExcel(characterId, out var row))
        {
            onLoaded(null);
            return;
        }
        var address = "Character/" + row.ModelPrefabName;
        ResourceService.LoadAsync<Template>(address, template =>
        {
            // Loading takes time; the spawn point or the whole run may be gone when the template
            // arrives. The caller still gets its null, since a routine may be waiting for the
            // answer.
            if (template == null || this == null || !MGSManager.IsAlive)
            {
                onLoaded(null);
                return;
            }
            var figure = template.Create(MGSManager.Instance.Transform);
            // Looks for a place within 1 m that has room for the body; without one the fighter
            // stands exactly on the spawn point.
            var isFree = Navigation.Sample(Transform.Position, Reach, out var place, row.BodyRadius);
            figure.Transform.Position = isFree ? place : Transform.Position;
            figure.Transform.Rotation = Transform.Rotation;
            figure.Transform.LocalScale = new Vector3(row.Scale);
            var character = figure.GetOrAddComponent<Character>();
            figure.GetOrAddComponent<CharacterTilePhysics>();
            character.InitData(row);
            // InitData comes first, and the caller hears of the character only when Initialize
            // reports that it is done.
            character.Initialize(section, address, isPlayer, () => onLoaded(character));
        });
    }
}

public sealed class EnemySpawnPoint : SpawnPoint
{
    public long CharacterID { get; set; }

    /// <summary>The wave.</summary>
    public int SpawnGroupId { get; set; }

    public override void Spawn(int section, Action<Character?> onLoaded) => Spawn(section, CharacterID, false, onLoaded);
}

public sealed class PlayerSpawnPoint : SpawnPoint
{
    public override void Spawn(int section, Action<Character?> onLoaded) =>
        Spawn(section, MGSManager.Instance.Setting.PlayerSetting.CharacterId, true, onLoaded);
}

/// <summary>The way into the next street. It opens when the player has taken an upgrade.</summary>
public sealed class EndPoint : Behaviour
{
    private ClipPlayer? openAni;

    public bool Activated { get; private set; }

    protected override void OnCreate()
    {
        SceneObject.Layer = Layer.HexaTile;
        openAni = GetComponent<ClipPlayer>();
    }

    public void StartSection()
    {
        // Shuts the exit when a section starts, also one left open by an earlier run through it.
        Activated = false;
        openAni?.Stop();
    }

    public void Activate()
    {
        Activated = true;
        openAni?.Play();
    }

    public void NextSection()
    {
        // Shut before the move, so that the exit no longer counts as open while the next section
        // is being entered.
        Activated = false;
        MGSManager.Instance.MoveToSection(MGSManager.Instance.CurSectionIndex + 1);
    }
}

/// <summary>Ground that does something to a fighter that steps on it.</summary>
public sealed class LogicEffectTile : Behaviour
{
    public bool IgnoreEnemy { get; set; }

    public bool IgnorePlayer { get; set; }

    [Authored] public LogicEffect? LogicEffect { get; set; }

    /// <summary>
    /// Puts the tile on the same layer as the exits.
    /// </summary>
    protected override void OnCreate() => SceneObject.Layer = Layer.HexaTile;
}
