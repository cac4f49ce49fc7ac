/*
 * Turns the state of a battle into a BattleFrameHash, so that two runs can be compared frame by
 * frame. Compute goes through five areas in turn; each writes its numbers as bytes into one shared
 * buffer, and Sum hashes and empties it for the next. The order and width of the writes are part
 * of the result, so adding, moving or retyping one makes new sums incomparable with stored ones.
 * Buffer and name table are shared without a lock, so one hasher serves one thread at a time.
 */
using System.Buffers;
using System.Collections;
using System.IO.Hashing;

namespace Zorv.Battles;

/// <summary>Hashes frames over one buffer, which is kept from frame to frame.</summary>
public sealed class BattleFrameHasher
{
    /// <summary>
    /// Name hashes by routine type, filled when a type is first met, so that its name is built and
    /// hashed only once.
    /// </summary>
    private readonly Dictionary<Type, uint> routineNames = [];
    private readonly ArrayBufferWriter<byte> buffer = new(16 * 1024);
    /// <summary>
    /// Made once and passed to the Inspect methods, which saves a new delegate per call. Its type
    /// picks the int overload of Write.
    /// </summary>
    private readonly Action<int> write;

    public BattleFrameHasher() => write = Write;

    /// <summary>To be called after `Battle.Update`.</summary>
    public BattleFrameHash Compute(Battle battle) =>
        new(battle.CurrentFrame, HashBattle(battle), HashCharacters(battle), HashEntities(battle),
        HashSides(battle), HashWaiting(battle));

    private ulong HashBattle(Battle battle)
    {
        Write(battle.GameTime.CurrentFrame);
        Write(battle.GameTime.TimeoutFrame);
        Write((int)battle.GameState);
        Write(battle.PseudoRandom.Sequence);
        Write(battle.Ground.Stage.CurSectionID);
        Write(battle.RemainEnemyCount);
        battle.Provider.Inspect(write);
        foreach (var (condition, number) in battle.RandomNumbers)
        {
            // The cast keeps the bits of the hash: values above int.MaxValue turn negative and
            // don't throw.
            Write(unchecked((int)XXHashService.CalculateHash(condition)));
            Write(number);
        }
        return Sum();
    }

    private ulong HashCharacters(Battle battle)
    {
        foreach (var character in battle.AllActiveCharacters)
        {
            Write(character.EntityId.UniqueId);
            Write(character.HitPoint);
            Write(character.Position2D);
            Write(character.Direction);
            Write(character.NearestGroundNode);
            Write((int)character.CurrentBehavior);
            Write((int)character.CurrentActionState);
            Write(character.CurrentActionElapsed);
            // No target counts as 0, so the number is written either way and those after it keep
            // their places.
            Write(character.TargetContainer.MainTarget?.EntityId.UniqueId ?? 0);
            Write(character.BulletCount);
            Write(character.CurrentShield?.CurrentHP ?? 0);
            Write(character.AIPhase);
            Write(character.CurrentActiveGauge);
            // Other collections than this list leave the statuses out of the sum, so this test
            // must follow the type that RuntimeStatus really has.
            if (character.RuntimeStatus is not List<ExpirableObjectHolder<StatusResult>> statuses)
                continue;
            for (var i = 0; i < statuses.Count; i++)
            {
                Write((int)statuses[i].Value.Status);
                Write(statuses[i].RemainDuration);
            }
        }
        return Sum();
    }

    private ulong HashEntities(Battle battle)
    {
        for (var i = 0; i < battle.GroundEffectAreas.Count; i++)
            Write(battle.GroundEffectAreas[i], battle.GroundEffectAreas[i].Position2D, battle.GroundEffectAreas[i].Elapsed);
        for (var i = 0; i < battle.GroundProjectiles.Count; i++)
            Write(battle.GroundProjectiles[i], battle.GroundProjectiles[i].Position2D, battle.GroundProjectiles[i].Elapsed);
        for (var i = 0; i < battle.Beams.Count; i++)
            Write(battle.Beams[i], battle.Beams[i].Position2D, battle.Beams[i].Elapsed);
        for (var i = 0; i < battle.Auras.Count; i++)
            Write(battle.Auras[i], battle.Auras[i].Position2D, battle.Auras[i].Elapsed);
        // An attack on its way gives its hit position and remaining delay where the others give
        // position and elapsed time.
        for (var i = 0; i < battle.NormalAttacks.Count; i++)
            Write(battle.NormalAttacks[i], battle.NormalAttacks[i].HitPosition, battle.NormalAttacks[i].DelayToHitTarget);
        for (var i = 0; i < battle.BattleItems.Count; i++)
            Write(battle.BattleItems[i], battle.BattleItems[i].Position2D, battle.BattleItems[i].IsExpired ? 1 : 0);
        // Spawners are written without a place of their own; the zero only fills the common shape.
        for (var i = 0; i < battle.Spawners.Count; i++)
            Write(battle.Spawners[i], Vec2.Zero, battle.Spawners[i].Elapsed);
        for (var i = 0; i < battle.GroundObstacles.Count; i++)
            Write(battle.GroundObstacles[i]);
        for (var i = 0; i < battle.RuntimeObstacles.Count; i++)
            Write(battle.RuntimeObstacles[i]);
        return Sum();
    }

    private ulong HashSides(Battle battle)
    {
        Write(battle.PlayerGroup);
        Write(battle.EnemyGroup);
        return Sum();
    }

    private ulong HashWaiting(Battle battle)
    {
        battle.InspectWaiting(write);
        var reader = new RoutineWriter(this);
        battle.Routines.Inspect(ref reader);
        return Sum();
    }

    private void Write(CharacterGroup group)
    {
        Write(group.HasSurvivor ? 1 : 0);
        for (var i = 0; i < group.SkillCardManagerTable.Count; i++)
        {
            var manager = group.SkillCardManagerTable.GetAt(i).Value;
            // The two tests don't exclude each other: a manager that is both kinds writes its
            // cost, then its hand, then its deck.
            if (manager is CostSkillCardManager cost)
                Write(cost.CurCost);
            if (manager is PlayerSkillCardManager player)
                foreach (var slot in player.Hand)
                    Write(slot.SkillCard);
            foreach (var card in manager.Deck)
                Write(card);
        }
    }

    /// <summary>
    /// An empty slot still writes three values, so a card that moves from one slot to another
    /// changes the sum.
    /// </summary>
    private void Write(SkillCard? card)
    {
        Write(card?.SkillId ?? 0);
        Write((int)(card?.State ?? SkillCardState.None));
        Write(card?.RemainCoolTime ?? 0);
    }

    private void Write(GroundObstacle obstacle)
    {
        Write(obstacle, obstacle.Position2D, (int)obstacle.State);
        Write(obstacle.HitPoint);
    }

    /// <summary>
    /// The state is whatever number tells most about the kind: elapsed time, delay, 1 for an
    /// expired item, or an obstacle's state.
    /// </summary>
    private void Write(Entity entity, Vec2 position, int state)
    {
        Write(entity.EntityId.UniqueId);
        Write(position);
        Write(state);
    }

    private void Write(GroundNode? node)
    {
        // -1 keeps a missing node apart from node (0, 0).
        Write(node?.X ?? -1);
        Write(node?.Y ?? -1);
    }

    private void Write(Vec2 vector)
    {
        Write(vector.X);
        Write(vector.Y);
    }

    /// <summary>
    /// Compares bits, not values: the smallest rounding difference shows, and 0 and -0 differ,
    /// being written as 0 and int.MinValue.
    /// </summary>
    private void Write(float number) => Write(BitConverter.SingleToInt32Bits(number));

    private void Write(long number)
    {
        BitConverter.TryWriteBytes(buffer.GetSpan(sizeof(long)), number);
        // Without this step the next write would land on the same bytes.
        buffer.Advance(sizeof(long));
    }

    private void Write(int number)
    {
        BitConverter.TryWriteBytes(buffer.GetSpan(sizeof(int)), number);
        buffer.Advance(sizeof(int));
    }

    private ulong Sum()
    {
        var sum = XxHash64.HashToUInt64(buffer.WrittenSpan);
        // Must come after the hash and before the next area. Otherwise a difference in one area
        // would show in all that follow it.
        buffer.ResetWrittenCount();
        return sum;
    }

    /// <summary>
    /// Lets the routines write into the hasher's own buffer, behind what InspectWaiting has put
    /// there.
    /// </summary>
    private readonly struct RoutineWriter(BattleFrameHasher hasher) : IRoutineReader
    {
        public void Read(IEnumerator routine, int waitCount)
        {
            var type = routine.GetType();
            // Digits are dropped from the name before hashing: Wave12 and Wave7 both count as
            // Wave, and only waitCount tells them apart.
            if (!hasher.routineNames.TryGetValue(type, out var name))
                // The compiler numbers them anew whenever a file changes.
                hasher.routineNames.Add(type,
                    name = XXHashService.CalculateHash(string.Concat(type.FullName!.Where(letter => !char.IsDigit(letter)))));
            hasher.Write(unchecked((int)name));
            hasher.Write(waitCount);
        }
    }
}
