/*
 * Adds ids and a critical test to attack events, for the automatic use checks to filter by.
 */
namespace Zorv.Battles;

/// <summary>What skills ask of an attack.</summary>
internal static class AttackEvents
{
    extension(AttackEventArgs args)
    {
        // An attack without an attacker gives Invalid, which Latch ignores.
        public EntityId AttackerId => args.Attacker?.EntityId ?? EntityId.Invalid;

        public EntityId TargetId => args.Target.EntityId;

        public bool IsCritical =>
            args.HitResultType is FontType.Critical or FontType.CriticalResist or FontType.CriticalWeak or FontType.CriticalEffective;
    }
}
