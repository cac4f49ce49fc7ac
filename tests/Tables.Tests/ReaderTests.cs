/*
 * Builds single rows in memory with enciphered fields and checks what the readers make of them.
 * The properties with a capital letter decipher with the static TableKey, while their lower-case
 * twins give what is stored. Unit finishes each row and sets that key before a test reads from it.
 */
using Google.FlatBuffers;
using Zorv.Data;

namespace Zorv.Tables.Tests;

/// <summary>The generated readers on rows made with the generated builders.</summary>
public class ReaderTests
{
    private static readonly byte[] key = TableEncryptionService.CreateKey("CampaignUnit");

    private static CampaignUnitExcel Unit(Action<FlatBufferBuilder> fields, bool isKeyed = true)
    {
        var builder = new FlatBufferBuilder(64);
        // The callback has to start the table itself, since the next line ends it.
        fields(builder);
        builder.Finish(CampaignUnitExcel.EndCampaignUnitExcel(builder).Value);
        // Static, so it is set anew for each row, to null too; otherwise the key of the row before
        // would stay in force.
        CampaignUnitExcel.TableKey = isKeyed ? key : null;
        return CampaignUnitExcel.GetRootAsCampaignUnitExcel(builder.DataBuffer);
    }

    [Fact]
    public void Fields_are_read_enciphered_and_deciphered()
    {
        var unit = Unit(builder =>
        {
            // Strings and vectors come before the table is started: FlatBuffers doesn't allow them
            // to be created inside an open one.
            var name = builder.CreateString(TableEncryptionService.Encrypt("Guard", key));
            var scenarios = CampaignUnitExcel.CreateEnterScenarioGroupIdVector(builder,
                [.. new long[] { 1, 2, 3 }.Select(id => TableEncryptionService.Convert(id, key))]);
            CampaignUnitExcel.StartCampaignUnitExcel(builder);
            CampaignUnitExcel.AddId(builder, TableEncryptionService.Convert(71L, key));
            CampaignUnitExcel.AddName(builder, name);
            CampaignUnitExcel.AddEnterScenarioGroupId(builder, scenarios);
            // Written as it is: booleans aren't enciphered.
            CampaignUnitExcel.AddIsBoss(builder, true);
            CampaignUnitExcel.AddGrade(builder, (HexaUnitGrade)TableEncryptionService.Convert((int)HexaUnitGrade.Boss, key));
            CampaignUnitExcel.AddScale(builder, TableEncryptionService.Encrypt(1.5f, key));
        });
        Assert.Equal((71L, "Guard", true, HexaUnitGrade.Boss, 1.5f), (unit.Id, unit.Name, unit.IsBoss, unit.Grade, unit.Scale));
        Assert.Equal([1, 2, 3], unit.GetEnterScenarioGroupIdArray());
        Assert.Equal((3, 2L), (unit.EnterScenarioGroupIdLength, unit.EnterScenarioGroupId(1)));
        Assert.Equal(TableEncryptionService.Convert(71L, key), unit.id);
        Assert.Equal(unit.name, System.Text.Encoding.UTF8.GetString(unit.GetNameBytes()!.Value));
    }

    [Fact]
    public void What_a_row_leaves_out_reads_as_nothing_under_the_key()
    {
        // The start alone serves as callback, so the row is ended without a single field.
        var unit = Unit(CampaignUnitExcel.StartCampaignUnitExcel);
        Assert.Equal((0, null, false, 0f, ""), (unit.moveRange, unit.name, unit.IsBoss, unit.Scale, unit.Name));
        // The default 0 goes through the key like a stored number, so an absent integer needn't
        // read as 0. An absent float does, and an absent string becomes "" though its raw twin is
        // null.
        Assert.Equal(TableEncryptionService.Convert(0, key), unit.MoveRange);
        Assert.Empty(unit.GetClearScenarioGroupIdArray());
        Assert.Null(unit.GetNameBytes());
        // A row without fields still has a buffer behind it; only the default struct counts as
        // empty.
        Assert.False(unit.IsEmpty);
        Assert.True(default(CampaignUnitExcel).IsEmpty);
        Assert.Equal(0, default(CampaignUnitExcelTable).DataListLength);
    }

    [Fact]
    public void Twin_tables_share_an_interface()
    {
        static string[] Members(Type type) => [.. type.GetProperties().Select(property => property.Name)];
        Assert.Contains("BGMId", Members(typeof(IScenarioScriptExcel)));
        // The interface is assignable to itself, but is no value type and so isn't counted.
        Assert.Equal(21, typeof(IScenarioScriptExcel).Assembly.GetTypes()
            .Count(type => type.IsValueType && type.IsAssignableTo(typeof(IScenarioScriptExcel))));
        Assert.DoesNotContain("OpenRaidBossGroup01", Members(typeof(IRaidSeasonManageExcel)));
    }
}
