/*
 * Holds what area conditions have in common: the shape on the ground, the choice of characters to
 * look at, the active flag and a table of stay times. Derived classes run their own routine, fetch
 * the characters with `GetCharacterList`, filter them with `IsCounted` and test them with
 * `IsInside`. The shape and the candidate list are kept between calls, so a returned list is only
 * good until the next request. `Initialize` must run before the checks, as it sets the active flag
 * and the character id they rely on.
 */
using System.Collections;
using System.ComponentModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>A place on the ground that characters enter, stay in or leave.</summary>
public abstract class GroundConditionAreaBase : GroundCondition
{
    public enum ShapeType
    {
        Rect = 0,
        Circle = 1,
    }

    /// <summary>
    /// `GetCharacterList` turns the value into a list. `PlayerAll` also changes the question the
    /// checks ask, from any one character to all of them.
    /// </summary>
    public enum TargetType
    {
        Player = 0,
        Enemy = 1,
        Anyone = 2,
        EnemySpawnTemplateId = 3,
        PlayerAll = 4,
        PlayerSpawnTemplateId = 5,
    }

    public enum TriggerType
    {
        Enter = 0,
        Stay = 1,
        Exit = 2,
    }

    [WireNamespace("Zorv.Logic.Battles")]
    public sealed class RectData
    {
        public Vec2 Direction;

        [DefaultValue(1f)]
        public float Width = 1;

        [DefaultValue(1f)]
        public float Height = 1;
    }

    [WireNamespace("Zorv.Logic.Battles")]
    public sealed class CircleData
    {
        [DefaultValue(1f)]
        public float Radius = 1;
    }

    public string? SpawnTemplateId;
    public ShapeType Shape;
    public TargetType Target;
    public TriggerType Trigger;

    /// <summary>In milliseconds.</summary>
    public long StayTime;
    public Vec3 Position;
    public RectData? Rect;
    public CircleData? Circle;
    /// <summary>
    /// When set, the area notices nobody until `Activate` is called, and each `Initialize` switches
    /// it off again.
    /// </summary>
    public bool InactivateWhenStart;

    /// <summary>
    /// The running routine. Derived classes pass it by reference to `Run` and `Stop`.
    /// </summary>
    protected IEnumerator? updateEtor;
    /// <summary>
    /// Shared by the targets that have to be gathered from a group or from both, so callers mustn't
    /// keep the result.
    /// </summary>
    private readonly List<Character> candidates = [];
    private Shape? shape;

    protected bool isActive { get; private set; }

    [JsonIgnore]
    public long CharacterIdToCheck { get; private set; }

    public override void Initialize(GroundEvent e)
    {
        base.Initialize(e);
        isActive = !InactivateWhenStart;
        // The id is looked up once here, so that `OfKind` only compares numbers in each check.
        if (!string.IsNullOrEmpty(SpawnTemplateId))
            CharacterIdToCheck = DataManager.Need<CharacterData>().GetCharacterData(SpawnTemplateId).Id;
    }

    public void Activate() => isActive = true;

    /// <summary>Made once: the routine asks in every frame.</summary>
    protected virtual Shape GetShape() => shape ??= Shape == ShapeType.Circle
        ? new Circle(MathHelper.ConvertToLogic(Position), Circle?.Radius ?? 1)
        : new OBB(MathHelper.ConvertToLogic(Position), Rect?.Direction ?? Vec2.Up, Rect?.Width ?? 1, Rect?.Height ?? 1);

    /// <summary>
    /// The character's collision body is tested, not just his centre point.
    /// </summary>
    internal bool IsInside(Character character) => GetShape().Collide(character.Body.Collision);

    /// <summary>Summons and what rides on projectiles neither trigger nor hold up anything.</summary>
    internal static bool IsCounted(Character character) => character is not (SummonedCharacter or ProjectileBoundCharacter);

    /// <summary>None without the side that is asked for. The list is the side's own or one that the next call fills anew.</summary>
    internal List<Character>? GetCharacterList()
    {
        var player = Battle.PlayerGroup;
        var enemy = Battle.EnemyGroup;
        switch (Target)
        {
            case TargetType.Player:
                return player?.ActiveCharacters;
            case TargetType.Enemy:
                return enemy?.ActiveCharacters;
            case TargetType.PlayerAll:
                return player?.AliveCharacters;
            case TargetType.EnemySpawnTemplateId:
                return OfKind(enemy);
            case TargetType.PlayerSpawnTemplateId:
                return OfKind(player);
            default:
                // `Anyone` ends up here and needs both sides; with one of them missing there is no
                // list at all, not half of one.
                if (player is null || enemy is null)
                    return null;
                candidates.Clear();
                candidates.AddRange(enemy.ActiveCharacters);
                candidates.AddRange(player.ActiveCharacters);
                return candidates;
        }
    }

    /// <summary>A fighter that has fallen there hasn't come, and doesn't stay.</summary>
    private List<Character>? OfKind(CharacterGroup? group)
    {
        if (group is null)
            return null;
        candidates.Clear();
        foreach (var character in group.ActiveCharacters)
            if (character.CharacterId == CharacterIdToCheck && character.Alive)
                candidates.Add(character);
        return candidates;
    }

    /// <summary>
    /// Added once per call of `See`, so stay time counts checks and not a clock.
    /// </summary>
    internal float SecondPerFrame => Battle.GameTime.EngineSecondPerFrame;

    /// <summary>How long each character has been inside. The check that first sees somebody counts as no time.</summary>
    internal sealed class StayTable(GroundConditionAreaBase area)
    {
        private readonly List<StayData> stayDatas = [];

        /// <summary>
        /// A check calls this first, then `See` for everybody inside, then `ForgetUnseen`. Without
        /// the clearing, old marks would keep those who have left in the table, and their time
        /// would go on from where it stopped.
        /// </summary>
        public void BeginCheck()
        {
            foreach (var data in stayDatas)
                data.CheckEntityID = false;
        }

        /// <summary>True once the character has stayed long enough.</summary>
        public bool See(Character character)
        {
            var id = character.EntityId.UniqueId;
            foreach (var data in stayDatas)
            {
                if (data.EntityID != id)
                    continue;
                data.CheckEntityID = true;
                data.Duration += area.SecondPerFrame;
                // With `StayTime` 400 and 0.25 seconds per frame, the first check adds the entry
                // at 0, the second makes it 0.25 and the third 0.5, which passes 0.4. Even a
                // `StayTime` of 0 needs a second check.
                return data.Duration >= area.StayTime * 0.001f;
            }
            stayDatas.Add(new StayData { EntityID = id, CheckEntityID = true });
            return false;
        }

        public void Forget(Character character)
        {
            for (var i = stayDatas.Count - 1; i >= 0; i--)
                if (stayDatas[i].EntityID == character.EntityId.UniqueId)
                    stayDatas.RemoveAt(i);
        }

        public void ForgetUnseen()
        {
            // Backwards, so that removing an entry doesn't make the loop skip its neighbour.
            for (var i = stayDatas.Count - 1; i >= 0; i--)
                if (!stayDatas[i].CheckEntityID)
                    stayDatas.RemoveAt(i);
        }
    }

    /// <summary>
    /// A class and not a struct, so that the table can change an entry in place while it loops over
    /// the list.
    /// </summary>
    internal sealed class StayData
    {
        public int EntityID;
        public float Duration;
        public bool CheckEntityID;
    }
}
