<zu_gui-ui-html>{{it}}</zu_gui-ui-html>
