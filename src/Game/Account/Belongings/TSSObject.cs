namespace Zorv.Accounts;

/// <summary>A support unit, which the server keeps like a character.</summary>
public sealed class TSSObject(CharacterDB db) : CharacterObject(db)
{
    public TacticalSupportSystemExcel TacticalSupportSystemExcel => DataManager.Need<CharacterData>().GetTacticSupportSystem(UniqueId);

    public bool IsAirUnit => HasRow && CharacterExcel.IsAirUnit;

    public override string Name => LocalizedName(ParcelType.TSS);

    public override string Description => LocalizedDescription(ParcelType.TSS);
}
