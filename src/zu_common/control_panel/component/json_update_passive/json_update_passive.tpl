<div style="width: 100%">
    <zu_common-control_panel-component-json_display-json_display>{{it}}</zu_common-control_panel-component-json_display-json_display>
</div>
